#pragma once

#include <QAbstractScrollArea>

/// Shows the rich text of the layout matrix as the cabinets it stands for. What lies between two bars keeps its place
/// and is drawn as a module, a plinth or a caption.
class LayoutMatrixView : public QAbstractScrollArea {
    Q_OBJECT
    Q_PROPERTY(QString plainText MEMBER m_plainText)
public:
    explicit LayoutMatrixView(QWidget *parent = nullptr);

    /// Scrolls to the module in bold.
    void setRtf(const QByteArray &rtf);

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override { return sizeHint(); }

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;

private:
    /// The text between two bars, which stand at the characters first and last of their line.
    struct Piece {
        int line;
        int first;
        int last;
        QString text;
        QColor mark; ///< invalid unless the text is bold
    };

    qreal characterWidth() const;
    int lineHeight(int line) const;
    int lineTop(int line) const;
    int contentWidth() const;
    QRectF areaOf(const Piece &piece) const;
    void scrollToMark();

    QString m_plainText;
    QList<Piece> m_pieces;
};
