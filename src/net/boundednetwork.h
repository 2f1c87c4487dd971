#pragma once

#include <QNetworkAccessManager>

// For Qt's own loading of pictures into views, which knows no limits: what is larger or slower than any
// picture of a person is given up.
class BoundedNetwork final : public QNetworkAccessManager
{
public:
    static constexpr qint64 mostBytes = 8 << 20;
    explicit BoundedNetwork(QObject* parent = nullptr);

protected:
    QNetworkReply* createRequest(Operation operation, const QNetworkRequest& request,
                                 QIODevice* body) override;
};
