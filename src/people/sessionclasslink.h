#pragma once

#include "people/classlink.h"

class ControlsLayer;
namespace rtmp {
class Connection;
}
struct SessionServices;

namespace people {

// The live class as the chat and the raised hands see it.
class SessionClassLink final : public ClassLink
{
public:
    SessionClassLink(const SessionServices& services, ControlsLayer& controls)
        : m_services(services), m_controls(controls)
    {}

    bool call(const QString& method, const ValueList& arguments) override;
    std::unique_ptr<rtmp::SharedObject> sharedObject(const QString& name) override;
    int userId() const override;
    QString userName() const override;
    bool isPresenter() const override;
    std::shared_ptr<RecordList> participants() const override;
    QString lastRead(const QString& partner) const override;
    void setLastRead(const QString& partner, const QString& message) override;
    void log(int code, const QStringList& fields) override;
    void countChat(qsizetype characters) override;

private:
    rtmp::Connection* connection() const;
    QString keyOf(const QString& partner) const;

    const SessionServices& m_services;
    ControlsLayer& m_controls;
};

} // namespace people
