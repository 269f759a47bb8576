// Pictures as Chromium takes them: PNG files of 8 bits a channel, with or without transparency.
import { crc32, deflateSync, inflateSync } from "node:zlib";
import type * as Runtime from "electron";

export class NativeImage implements Pick<Runtime.NativeImage, "toPNG" | "toDataURL" | "getSize" | "isEmpty"> {
  constructor(private readonly png: Buffer) {}

  toPNG = (): Buffer => this.png;
  toDataURL = (): string => `data:image/png;base64,${this.png.toString("base64")}`;
  /**
   * The signature takes 8 bytes, the first chunk's length and kind 8 more, so IHDR's width lies at
   * 16 and its height at 20.
   */
  getSize = (): Runtime.Size => ({ width: this.png.readUInt32BE(16), height: this.png.readUInt32BE(20) });
  isEmpty = (): boolean => false;

  /** Takes the nearest pixel; a side that isn't given keeps the proportions. */
  resize(wanted: Runtime.ResizeOptions): NativeImage {
    const from = this.getSize();
    // A 200 by 100 picture with only a height of 50 asked for gets the width 200 * 50 / 100 = 100.
    const width = wanted.width ?? Math.round((from.width * (wanted.height ?? from.height)) / from.height);
    const height = wanted.height ?? Math.round((from.height * width) / from.width);
    // Byte 25 is the colour type: 6 is RGBA, and anything else is read as three bytes a pixel.
    const channels = this.png[25] === 6 ? 4 : 3;
    const source = pixelRows(this.png, 1 + from.width * channels, channels);

    // The zeros matter: each row's first byte stays 0, the filter type for unchanged bytes, and
    // the outer loop's `at++` steps over it.
    const rows = Buffer.alloc(height * (1 + width * channels));
    for (let y = 0, at = 1; y < height; y++, at++) {
      // Measures from the pixel's middle: from 4 rows to 2, row 0 takes row 1 and row 1 takes row
      // 3. The last 1 skips the filter's byte.
      const row = Math.floor(((y + 0.5) * from.height) / height) * (1 + from.width * channels) + 1;
      for (let x = 0; x < width; x++) {
        const pixel = row + Math.floor(((x + 0.5) * from.width) / width) * channels;
        for (let channel = 0; channel < channels; channel++) rows[at++] = source[pixel + channel] ?? 0;
      }
    }
    // A copy, so that the new size doesn't overwrite this picture's own header.
    const header = Buffer.from(this.png.subarray(16, 29));
    header.writeUInt32BE(width, 0);
    header.writeUInt32BE(height, 4);
    const chunks = [chunk("IHDR", header), chunk("IDAT", deflateSync(rows)), chunk("IEND", Buffer.alloc(0))];
    return new NativeImage(Buffer.concat([this.png.subarray(0, 8), ...chunks]));
  }
}

/** The rows with their filters undone; each still begins with its filter's byte. */
function pixelRows(png: Buffer, rowLength: number, channels: number): Buffer {
  const packed: Buffer[] = [];
  for (let at = 8; at < png.length; at += 12 + png.readUInt32BE(at))
    if (png.toString("latin1", at + 4, at + 8) === "IDAT")
      packed.push(png.subarray(at + 8, at + 8 + png.readUInt32BE(at)));

  const rows = inflateSync(Buffer.concat(packed));
  // Works in place and forwards, because each byte builds on restored ones to its left and above.
  for (let row = 0; row < rows.length; row += rowLength)
    for (let at = row + 1; at < row + rowLength; at++) {
      const hasLeft = at - channels > row;
      const left = hasLeft ? (rows[at - channels] ?? 0) : 0;
      const above = row > 0 ? (rows[at - rowLength] ?? 0) : 0;
      const corner = hasLeft && row > 0 ? (rows[at - rowLength - channels] ?? 0) : 0;
      // The buffer keeps the low 8 bits, as PNG's sums need: 200 + 100 becomes 44.
      rows[at] = (rows[at] ?? 0) + predicted(rows[row], left, above, corner);
    }
  return rows;
}

function predicted(filter: number | undefined, left: number, above: number, corner: number): number {
  if (filter === 1) return left;
  if (filter === 2) return above;
  if (filter === 3) return (left + above) >> 1;
  if (filter !== 4) return 0;
  // The Paeth filter: with left 10, above 20 and corner 15 the estimate is 15, so the corner wins.
  // Ties go to left, then above.
  const off = (value: number): number => Math.abs(left + above - corner - value);
  if (off(left) <= off(above) && off(left) <= off(corner)) return left;
  return off(above) <= off(corner) ? above : corner;
}

function chunk(kind: string, content: Buffer): Buffer {
  const bytes = Buffer.concat([Buffer.alloc(4), Buffer.from(kind), content, Buffer.alloc(4)]);
  bytes.writeUInt32BE(content.length, 0);
  // The checksum covers the kind and the content, but not the length.
  bytes.writeUInt32BE(crc32(bytes.subarray(4, -4)), bytes.length - 4);
  return bytes;
}
