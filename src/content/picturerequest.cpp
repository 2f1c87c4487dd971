#include "content/picturerequest.h"

namespace {

constexpr QSize enough(1200, 900); // for a page or slide as large as a tablet

} // namespace

void PictureRequest::get(const QString& address, const RetryRule& rule, Done done)
{
    m_reading.reset();
    m_done = std::move(done);
    m_asked = m_scheduler.now();
    m_nextLook = 0;
    m_file.onBegun = [this](const QByteArray& begun) { follow(begun); };
    m_file.get(address, rule, [this](const HttpReply& reply) {
        m_mayComeLater = ::mayComeLater(reply);
        if (reply.ok())
            read(reply.body);
        else
            std::exchange(m_done, {})({}); // may be the end of this object
    });
}

void PictureRequest::read(const QByteArray& file)
{
    const auto picture = std::make_shared<drawing::PictureFile>();
    m_reading = std::make_shared<char>();
    m_worker.run([picture, file] { *picture = drawing::readPicture(file, enough); },
                 [this, wanted = std::weak_ptr(m_reading), picture] {
                     if (!wanted.expired())
                         std::exchange(m_done, {})(*picture);
                 });
}

void PictureRequest::follow(const QByteArray& begun)
{
    constexpr auto soon = 2s;
    if (m_scheduler.now() - m_asked >= soon)
        onSlow();
    constexpr qsizetype longestHead = 256 << 10; // photographs begin with a small copy of themselves
    constexpr qsizetype worthALook = 4 << 10;    // it may come a byte at a time
    if (!onSize || begun.size() < m_nextLook || begun.size() > longestHead)
        return;
    m_nextLook = begun.size() + worthALook;
    const QSize size = drawing::sizeOf(begun);
    if (!size.isEmpty())
        std::exchange(onSize, {})(size); // may be the end of this object
}

void PictureRequest::cancel()
{
    m_file.cancel();
    m_reading.reset();
}
