/*
 * Feeds streams made by hand to `readSseFrames` and compares the event, data and raw text that it
 * yields. `framesOf` encodes text chunks, passes byte chunks on uncut and closes the stream after
 * the last one. The test of an early leave builds its own stream, because it needs one that is
 * still open.
 */
import { expect, test } from "vitest";
import { readSseFrames } from "./sse-frames";

async function framesOf(...chunks: (string | Uint8Array)[]) {
  const bytes = chunks.map((chunk) => (typeof chunk === "string" ? new TextEncoder().encode(chunk) : chunk));
  const stream = new ReadableStream<Uint8Array>({
    start(controller) {
      for (const chunk of bytes) controller.enqueue(chunk);
      controller.close();
    },
  });
  const frames: unknown[] = [];
  for await (const { event, data, raw } of readSseFrames(stream.getReader())) frames.push([event, data, raw]);
  return frames;
}

// One byte per chunk splits the emoji's four bytes, so the decoder must hold them back until the
// character is whole.
test("frames survive any cut of the stream, inside a character or between the closing line ends", async () => {
  const bytes = new TextEncoder().encode('event: text_delta\ndata: {"text":"Zoë 🎟"}\n\ndata: next\n\n');
  const byByte = Array.from(bytes, (byte) => Uint8Array.of(byte));
  expect(await framesOf(...byByte)).toEqual([
    ["text_delta", { text: "Zoë 🎟" }, '{"text":"Zoë 🎟"}'],
    ["message", null, "next"],
  ]);
});

// In the last row, "cut off" has no blank line after it, so it stays in the buffer and is dropped
// at the end.
test.each([
  ["data:  two blanks keep one\n\n", [["message", null, " two blanks keep one"]]],
  ["data:{\ndata:}\n\n", [["message", {}, "{\n}"]]],
  [": still here\n\nid: 4\n\n", []],
  ["event: a\nevent: b\ndata: 1\n\n", [["b", 1, "1"]]],
  ["data: 1\r\n\r\ndata: 2\r\n\r\n", []],
  ["data: 1\n\ndata: cut off", [["message", 1, "1"]]],
])("%j", async (text, frames) => {
  expect(await framesOf(text)).toEqual(frames);
});

test("a reader that leaves early cancels the stream", async () => {
  let cancelled = false;
  const stream = new ReadableStream<Uint8Array>({
    start: (controller) => controller.enqueue(new TextEncoder().encode("data: 1\n\n")),
    cancel: () => void (cancelled = true),
  });
  // Leaving the loop runs the generator's `finally`, which cancels the reader.
  for await (const _ of readSseFrames(stream.getReader())) break;
  expect(cancelled).toBe(true);
});
