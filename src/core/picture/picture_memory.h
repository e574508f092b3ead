#pragma once

#include <QImage>

// An image whose pixels are not set yet. The memory of large images that went away is used again: memory that
// is new to the program costs several times as much as the work done in it. Null without memory.
QImage TakeImage(const QSize& size, QImage::Format format);

// Gets the memory of one such image, or more, ready beside the caller, for somebody who will soon write on a
// picture and must not be kept waiting then. Nothing where memory is short.
void PrepareImage(const QSize& size, QImage::Format format, int count = 1);

// Gives the memory that waits to be used again back to the system.
void DropSpareImages();

// Whether any waits at all, as at first. When it no longer does, what there is goes back, and what is still
// in use as soon as it is free.
void KeepSpareImages(bool keep);
