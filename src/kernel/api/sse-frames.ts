// Reads a stream of server-sent events.

export interface SseFrame {
  event: string;
  /** The frame's data as JSON; null when it is none. */
  data: unknown;
  raw: string;
}

/** One frame's text; nothing when it carries no data (a comment that keeps the connection open). */
function parseSseFrame(text: string): SseFrame | undefined {
  let event = "message";
  const lines: string[] = [];
  for (const line of text.split("\n")) {
    if (line.startsWith("event:")) event = line.slice("event:".length).trim();
    else if (line.startsWith("data:")) lines.push(line.slice("data:".length).replace(/^ /, ""));
  }
  if (lines.length === 0) return undefined;
  const raw = lines.join("\n");
  return { event, data: parsedOrNull(raw), raw };
}

function parsedOrNull(json: string): unknown {
  try {
    return JSON.parse(json);
  } catch {
    return null;
  }
}

/** Yields each frame as soon as it is whole. However the reading ends, the stream is cancelled. */
export async function* readSseFrames(reader: ReadableStreamDefaultReader<Uint8Array>): AsyncGenerator<SseFrame> {
  const decoder = new TextDecoder();
  let buffer = "";
  try {
    for (;;) {
      const { done, value } = await reader.read();
      if (done) return;
      buffer += decoder.decode(value, { stream: true });
      const texts = buffer.split("\n\n");
      buffer = texts.pop() ?? "";
      for (const text of texts) {
        const frame = parseSseFrame(text);
        if (frame) yield frame;
      }
    }
  } finally {
    await reader.cancel().catch(() => undefined);
  }
}
