#include "content/picturerequest.h"

namespace {

constexpr QSize enough(1200, 900); // for a page or slide as large as a tablet

} // namespace

void PictureRequest::get(const QString& address, const RetryRule& rule, Done done)
{
    m_reading.reset();
    m_file.get(address, rule, [this, done = std::move(done)](const HttpReply& reply) {
        if (!reply.ok()) {
            done({});
            return;
        }
        const auto picture = std::make_shared<drawing::PictureFile>();
        m_reading = std::make_shared<char>();
        m_worker.run([picture, file = reply.body] { *picture = drawing::readPicture(file, enough); },
                     [wanted = std::weak_ptr(m_reading), picture, done] {
                         if (!wanted.expired())
                             done(*picture);
                     });
    });
}

void PictureRequest::cancel()
{
    m_file.cancel();
    m_reading.reset();
}
