#pragma once

#include "classroom/windows.h"

#include <QtQml/qqmlregistration.h>

class RecordList;

// Who is in the class, by name. It stands in until the attendee list with its controls is there.
class AttendeeNames final : public QObject, public IAttendeeList
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the classroom makes it")
    Q_PROPERTY(QObject* others READ others NOTIFY changed)
    Q_PROPERTY(QString myName READ myName NOTIFY changed)
public:
    explicit AttendeeNames(const WindowContext& context) : m_controls(context.controls) {}

    Q_INVOKABLE void acknowledge(const QVariant& userId, const QString& userName);

    QUrl view() const override;
    QObject* object() override { return this; }
    void loadAttendeeList(const Record& clientDetails) override;
    void updateMyName(const QString& name) override;
    void showRaiseHandView() override {}
    void setEnableDisableRhBtn(const QString&) override {}

signals:
    void changed();

private:
    QObject* others() const;
    const QString& myName() const { return m_myName; }

    ControlsLayer& m_controls;
    std::shared_ptr<RecordList> m_others;
    QString m_myName;
};
