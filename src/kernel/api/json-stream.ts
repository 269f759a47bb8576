import { JSONParser } from "@streamparser/json";
import type { QueryParams } from "./address";
import { apiFetch } from "./api-fetch";

/** A read counts as loading while its status is at most DOWNLOADING. */
export const StreamStatus = { LOADING: 0, DOWNLOADING: 1, DONE: 2, FAILED: 3 } as const;
export type StreamStatus = (typeof StreamStatus)[keyof typeof StreamStatus];

/** How many nodes a screen is handed at once. */
export const STREAM_BATCH_SIZE = 200;

type NodePath = (string | number)[];

interface JsonStreamRequest {
  params?: QueryParams;
  signal?: AbortSignal;
  /** Callbacks by dotted patterns from the root, in which "*" stands for every member: "data.audience.likes.*". */
  nodes: Record<string, (node: unknown, path: NodePath) => void>;
}

const matches = (pattern: string[], path: NodePath): boolean =>
  pattern.length === path.length && pattern.every((step, depth) => step === "*" || step === String(path[depth]));

/** Reads a long answer of the API while it arrives. Resolves with the whole of it, and fails as `apiFetch` does. */
export async function openJsonStream(path: string, { nodes, ...request }: JsonStreamRequest): Promise<unknown> {
  const { body } = await apiFetch(path, { ...request, parse: "raw" });
  if (!body) return undefined;
  const listeners = Object.entries(nodes).map(([pattern, listener]) => ({ pattern: pattern.split("."), listener }));
  const parser = new JSONParser();
  let whole: unknown;
  parser.onValue = ({ value, key, stack }) => {
    if (!stack.length) whole = value;
    const at = [...stack.map((level) => level.key), key].filter((step) => step !== undefined);
    for (const { pattern, listener } of listeners) if (matches(pattern, at)) listener(value, at);
  };
  await body.pipeTo(new WritableStream({ write: (chunk) => parser.write(chunk) }));
  if (whole === undefined) throw new Error("The answer ended before it was complete.");
  return whole;
}
