#pragma once

#include "base/recordlist.h"
#include "people/polls/pollpaper.h"

#include <QtQml/qqmlregistration.h>

namespace people {

// A poll while its author writes it: a question and two to six options.
class PollDraft : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the author of a poll has one")
    Q_PROPERTY(QString question READ question WRITE setQuestion NOTIFY changed)
    Q_PROPERTY(int questionLeft READ questionLeft NOTIFY changed) // characters that still fit
    Q_PROPERTY(QAbstractItemModel* options READ options CONSTANT) // text and charLeft of each
    Q_PROPERTY(bool canAdd READ canAdd NOTIFY changed)
    Q_PROPERTY(bool canRemove READ canRemove NOTIFY changed)
    Q_PROPERTY(bool modified MEMBER m_isModified NOTIFY changed)
    Q_PROPERTY(int blank MEMBER m_blank NOTIFY changed) // what was found empty: 0 the question, or an option
public:
    static constexpr int MAX_OPTIONS = 6, minimumOptionsAllowed = 2;
    static constexpr int MAX_QUESTION_LENGTH = 300, max_Chars = 150;

    explicit PollDraft(const PollPaper& paper = {{}, {{}, {}}}); // one with more options keeps them all

    const QString& question() const { return m_question; }
    void setQuestion(const QString& text); // what is too long is cut
    Q_INVOKABLE void setOption(int index, const QString& text);
    Q_INVOKABLE void addOption();
    Q_INVOKABLE void removeOption(int index);

    std::optional<PollPaper> finished(); // nothing while a text is blank

signals:
    void changed();

private:
    void append(const QString& text);
    void modified();
    int questionLeft() const { return MAX_QUESTION_LENGTH - int(m_question.size()); }
    QAbstractItemModel* options() { return &m_options; }
    bool canAdd() const { return m_options.count() < MAX_OPTIONS; }
    bool canRemove() const { return m_options.count() > minimumOptionsAllowed; }

    QString m_question;
    RecordList m_options{{QStringLiteral("text"), QStringLiteral("charLeft")}};
    bool m_isModified = false;
    int m_blank = -1;
};

} // namespace people
