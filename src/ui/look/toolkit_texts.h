#pragma once

#include <QLibraryInfo>
#include <QTranslator>

// The toolkit's own texts, as in its dialogs for files and printing and in the names of keys. Where its
// translation misleads, a better word stands here.
class ToolkitTexts : public QTranslator {
  public:
    ToolkitTexts() {
        m_loaded = load(QStringLiteral("qtbase_zh_CN"), QLibraryInfo::path(QLibraryInfo::TranslationsPath));
    }

    bool isEmpty() const override { return !m_loaded; }

    QString translate(const char* context, const char* source, const char* note, int count) const override {
        static constexpr struct {
            const char *context, *source;
            const char16_t* text;
        } kBetter[] = {{"QFileSystemModel", "Size", u"大小"},
                       {"QShortcut", "Left", u"←"},
                       {"QShortcut", "Right", u"→"},
                       {"QShortcut", "Up", u"↑"},
                       {"QShortcut", "Down", u"↓"}};
        for (const auto& better : kBetter)
            if (!qstrcmp(context, better.context) && !qstrcmp(source, better.source))
                return QString::fromUtf16(better.text);
        return QTranslator::translate(context, source, note, count);
    }

  private:
    bool m_loaded;
};
