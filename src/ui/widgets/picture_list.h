#pragma once

#include <QListView>

class PictureListModel;

// The pictures of a folder as thumbnails to choose from. Thumbnails are made in the background, when they
// come into view. Files that are no pictures show a cross and can't be chosen.
class PictureList : public QListView {
    Q_OBJECT

  public:
    explicit PictureList(QWidget* parent = nullptr, int side = 56);

    void SetFolder(const QString& folder);  // the files in it
    void SetFiles(const QStringList& paths);
    const QStringList& Files() const;

    QString Picture() const;               // path of the chosen one; empty while there is none
    void SetPicture(const QString& path);  // tells nobody

    QSize sizeHint() const override;

  signals:
    void PictureChosen(const QString& path);

  protected:
    void currentChanged(const QModelIndex& current, const QModelIndex& previous) override;

  private:
    PictureListModel* m_model;
    int m_side;
    bool m_quiet = false;
};
