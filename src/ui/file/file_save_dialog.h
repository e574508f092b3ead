#pragma once

#include "core/file/save_picture.h"
#include "ui/widgets/file_dialog_ex.h"

class QCheckBox;
enum class SaveResult;

// What is saved, and what its document knows about itself.
struct SaveRequest {
    QImage picture;
    QString path;  // the document's file; empty for a new picture
    ColorSettings colors;
    QByteArray embeddedProfile;  // of the document's file
    bool isCmyk = false;
};

// Asks for a name, a format and its options, and writes the file. When it fails, the user has been told why.
// The request's path becomes that of the new file.
SaveResult AskAndSave(QWidget* parent, SaveRequest& request);

// The dialog for the name and the format.
class FileSaveAsDlg : public CFileDialogEx {
    Q_OBJECT

  public:
    explicit FileSaveAsDlg(const SaveRequest& request, QWidget* parent = nullptr);

    SaveFormat Format() const;
    bool EmbedsProfile() const;

    // An ending that belongs to one of the rows chooses that row. Refuses formats that can't hold the
    // picture, with the dialog still open.
    void accept() override;

  private:
    void UpdateCmykOptions();
    void FollowTypedEnding();

    QSize m_size;
    bool m_isCmyk;
    bool m_converts;  // to the working profile
    QCheckBox* m_embed;
    bool m_wantsProfile;  // from the start when the document has one of its own
};
