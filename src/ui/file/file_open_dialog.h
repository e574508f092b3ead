#pragma once

#include <QTimer>
#include <memory>
#include <optional>

#include "core/file/load_picture.h"
#include "ui/widgets/file_dialog_ex.h"

class PictureView;
class PreviewReader;
class QLabel;

// The dialog for choosing a picture file. Beside the files it shows the chosen picture and what is known of
// its file; both are read behind the user's back, so that a folder of large files stays quick.
class CFileOpenDlg : public CFileDialogEx {
    Q_OBJECT

  public:
    // `profileNote` is shown beside pictures that carry a colour profile.
    explicit CFileOpenDlg(QWidget* parent = nullptr, const QString& profileNote = {});
    ~CFileOpenDlg() override;

  private:
    void Follow(const QString& path);
    void ShowFile(const QString& path);
    void ShowPicture(const LoadedPicture& loaded);

    PictureView* m_wndPreview;
    QLabel* m_width;
    QLabel* m_height;
    QLabel* m_depth;
    QLabel* m_size;
    QLabel* m_created;
    QLabel* m_modified;
    QLabel* m_accessed;
    QLabel* m_attributes;
    QLabel* m_profile;
    QTimer m_pause;
    QString m_path;  // of the file that is chosen now
    std::shared_ptr<PreviewReader> m_reader;
};

// The picture file that the user chooses, or nothing when the dialog is cancelled.
std::optional<QString> AskPictureToOpen(QWidget* parent, const QString& profileNote = {});
