/*
 * Answers from one constant table which format an extension belongs to and which filters the open
 * dialog shows. Both split a row's text of extensions anew at each call, so a new row reaches the
 * lookup and the dialog alike. Nothing here opens a file: the extension alone decides.
 */
#include "core/file/file_types.h"

#include <QFileInfo>

using namespace Qt::Literals::StringLiterals;

namespace {

// Adjacent literals are joined, so a list broken over lines must keep the space at the end of a
// piece: without it "mrw" and "nef" would become one extension, "mrwnef".
constexpr FileType kTypes[] = {
    {u"数码相机格式",
     u"3fr arw bay bmq cap cine cr2 crw cs1 dc2 dcr dng drf dsc erf fff ia iiq k25 kc2 kdc mdc mef mos mrw "
     u"nef nrw "
     u"orf pef ptx pxn qtk raf raw rdc rw2 rwz sr2 srf sti x3f",
     true},
    {u"Bitmap文件", u"bmp dib"},
    {u"cut文件", u"cut"},
    {u"DirectX文件(DDS)", u"dds"},
    {u"OpenEXR文件", u"exr"},
    {u"G3传真文件", u"g3"},
    {u"GIF文件", u"gif"},
    {u"HDR文件", u"hdr"},
    {u"ico文件", u"ico"},
    {u"IFF文件", u"iff lbm"},
    {u"JPEG-2000文件", u"j2k j2c"},
    {u"JNG文件", u"jng"},
    {u"JP2文件", u"jp2"},
    {u"JPEG文件", u"jpg jif jpeg jpe"},
    {u"JPEG-XR文件", u"jxr wdp hdp"},
    {u"KOA文件", u"koa"},
    {u"MNG文件", u"mng"},
    {u"PBM文件", u"pbm"},
    {u"PCD文件", u"pcd"},
    {u"PCX文件", u"pcx"},
    {u"PFM文件", u"pfm"},
    {u"PGM文件", u"pgm"},
    {u"PCT文件", u"pct pict pic"},
    {u"PNG文件", u"png"},
    {u"PPM文件", u"ppm pnm"},
    {u"PSD文件", u"psd"},
    {u"RAS文件", u"ras many"},
    {u"SGI文件", u"sgi"},
    {u"TGA文件", u"tga targa"},
    {u"TIFF文件", u"tif tiff"},
    {u"WBMP文件", u"wap wbmp wbm"},
    {u"WEBP文件", u"webp"},
    {u"X11位图(xbm,xpm)", u"xbm xpm"},
};

// "名称 (*.a *.b)".
QString Filter(const QString& name, const QStringList& extensions) {
    QStringList patterns;
    for (const QString& extension : extensions) patterns << u"*."_s + extension;
    return name + u" ("_s + patterns.join(u' ') + u')';
}

}  // namespace

QStringList FileType::Extensions() const {
    return extensions.toString().split(u' ');
}

// Only what follows the last dot counts: "a.tar.GIF" is looked up as "gif". The pointer leads into
// the constant table, so it stays valid and must not be freed.
const FileType* FileTypeOf(const QString& path) {
    const QString extension = QFileInfo(path).suffix().toLower();
    if (extension.isEmpty()) return nullptr;
    for (const FileType& type : kTypes)
        if (type.Extensions().contains(extension)) return &type;
    return nullptr;
}

QStringList OpenFilters() {
    QStringList all;
    QStringList filters;
    for (const FileType& type : kTypes) {
        all << type.Extensions();
        filters << Filter(type.name.toString(), type.Extensions());
    }
    // Has to stand first, but can be built only after the loop has gathered the extensions of all
    // rows.
    filters.prepend(Filter(u"图形格式(可以打开的所有图形格式)"_s, all));
    return filters;
}
