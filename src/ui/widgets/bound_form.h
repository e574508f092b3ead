#pragma once

#include <QRgb>
#include <QStringList>
#include <functional>
#include <type_traits>

#include "core/blend/modes.h"
#include "ui/widgets/value_row.h"

class QVBoxLayout;

// The variable that a row shows and changes: given once, or by a function that says which one it is just now
// ("the red share of the chosen channel").
template <class T>
class Bound {
  public:
    Bound(T& variable) : m_which([&variable]() -> T& { return variable; }) {}
    template <class Which>
    requires std::is_same_v<std::invoke_result_t<Which>, T&> Bound(Which which) : m_which(std::move(which)) {}

    T& operator*() const { return m_which(); }

  private:
    std::function<T&()> m_which;
};

// The controls of a dialog or panel, one line of code each, from top to bottom. They change the variables
// that they are bound to, which must live as long as the form; after each change all of them show their
// variables anew.
class BoundForm : public QWidget {
    Q_OBJECT

  public:
    explicit BoundForm(QWidget* parent = nullptr);

    // The value that the variable has now is the neutral one, to which a double click goes back.
    ValueRow* Number(const QString& label, Bound<int> value, int least, int most, const QString& unit = {});
    ValueRow* Number(const QString& label, Bound<double> value, double least, double most, int decimals,
                     const QString& unit = {});
    FieldRow* List(const QString& label, Bound<int> row, const QStringList& items);
    FieldRow* Modes(const QString& label, Bound<int> row, ModeList modes = ModeList::Pixel);
    FieldRow* Check(const QString& text, Bound<bool> value);
    FieldRow* Color(const QString& label, Bound<QRgb> color);
    FieldRow* Text(const QString& label, Bound<QString> text, int longest = 40);

    // A title for the rows that follow, or only some room before them.
    void Heading(const QString& title);
    void Gap();

    // A widget of one's own, over the whole width or as the field of a row. Whoever adds it connects
    // its signals to TellChanged.
    void Add(QWidget* widget);
    FieldRow* Add(const QString& label, QWidget* field);

    // Runs now and after each change: shows a variable in an own widget, or enables the rows that it calls
    // for.
    void Follow(std::function<void()> show);

    // After a change of the variables by a widget of the form.
    void TellChanged();

    // After a change from elsewhere: shows the variables and tells nobody.
    void Refresh();

    // The first number can be typed at once.
    void FocusFirst();

  signals:
    void Changed();
    // A hand has finished with a number, a mode or a colour, even if it is still the same one. The other rows
    // tell of a change whenever they are used.
    void Finished();

  protected:
    void keyPressEvent(QKeyEvent* event) override;

  private:
    QVBoxLayout* m_rows;
    std::vector<std::function<void()>> m_show;
};
