/*
 * Tests streamed lists at two levels: `readStreamed` alone with batches of two, and the likes tab
 * on an opened screen. Both use `trickle`, which puts a body that the test writes and closes in
 * place of the answer for one path, so the test decides where a list stops.
 */
import { screen } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { StreamStatus } from "@/kernel/api/json-stream";
import { number, record } from "@/kernel/api/record";
import { openScreen, press } from "@/test/screen";
import { readStreamed, type Batch } from "./streamed-read";

const { DOWNLOADING, DONE, FAILED } = StreamStatus;

afterEach(() => vi.unstubAllGlobals());

/** Answers the requests for a path with what the test writes, piece by piece. */
function trickle(path: string) {
  // Taken before the stub, so that other paths, and every request after `stop`, get the answers
  // that were in place before.
  const others = fetch;
  let body: ReadableStreamDefaultController<Uint8Array> | undefined;
  vi.stubGlobal("fetch", async (address: string, init: RequestInit) => {
    if (!String(address).includes(path)) return others(address, init);
    return {
      ok: true,
      status: 200,
      headers: new Headers(),
      body: new ReadableStream({ start: (own) => void (body = own) }),
    };
  });
  return {
    async write(text: string) {
      // There is no body until the code under test has sent its request.
      await vi.waitFor(() => expect(body).toBeDefined(), { timeout: 10_000 });
      body!.enqueue(new TextEncoder().encode(text));
    },
    end() {
      body!.close();
      // Makes the next `write` wait for a new request instead of writing to the closed body.
      body = undefined;
    },
    stop: () => vi.stubGlobal("fetch", others),
  };
}

// Each pair is a batch's length and status. Four rows fill two batches, so DONE brings none; a
// break inside the fourth row leaves the third to come with FAILED.
test.each([
  ['[{"n":1}]}', [[1, DONE]]],
  [
    '[{"n":1},{"n":2},{"n":3},{"n":4}]}',
    [
      [2, DOWNLOADING],
      [2, DOWNLOADING],
      [0, DONE],
    ],
  ],
  [
    '[{"n":1},{"n":2},{"n":3},{"n',
    [
      [2, DOWNLOADING],
      [1, FAILED],
    ],
  ],
])("%s arrives in batches of two", async (rows, expected) => {
  const answer = trickle("rows");
  const batches: Batch<unknown>[] = [];
  const read = { path: "rows", node: "data.*", of: record({ n: number }), batchSize: 2 };
  // The broken list rejects, but the test judges it by its last batch.
  const reading = readStreamed(read, { onBatch: (batch) => batches.push(batch) }).catch(() => {});
  await answer.write(`{"data":${rows}`);
  answer.end();
  await reading;
  expect(batches.map((batch) => [batch.rows.length, batch.status])).toEqual(expected);
});

/**
 * A "Bar" with 150 passes the filter for likes, which asks for 100.
 */
const like = (_: unknown, place: number) => JSON.stringify({ name: `Page ${place}`, category: "Bar", count: "150" });
/**
 * The array is left open, so the list is still arriving after its first 1,000 rows.
 */
const FIRST_BATCH = `{"data":{"audience":{"likes":[${Array.from({ length: 1001 }, like).join()}`;

test("likes show from the first batch, and a list that breaks off is not taken for whole", async () => {
  const { user } = await openScreen("/event/101/demographics/devices");
  const answer = trickle("audience/likes");
  await user.click(screen.getByRole("tab", { name: "Likes" }));
  await answer.write(FIRST_BATCH);
  await screen.findByText("Page 0");
  await screen.findByText("Records downloaded: 1,000");

  // The read is sent once more by itself, and the alert comes only when that one breaks off too.
  answer.end();
  await answer.write(FIRST_BATCH);
  answer.end();
  await screen.findByText(/Couldn't load the whole list/);
  expect(screen.queryByText("Page 0")).not.toBeNull();

  answer.stop();
  await press("Try again");
  await screen.findByText("Velvet Foxes Club");
  expect(screen.queryByText(/Couldn't load the whole list/)).toBeNull();
});

test("a list that was left half read is read again", async () => {
  const { user } = await openScreen("/event/101/demographics/devices");
  const answer = trickle("audience/likes");
  await user.click(screen.getByRole("tab", { name: "Likes" }));
  await answer.write(FIRST_BATCH);
  await screen.findByText("Page 0");
  // Leaves the tab with the list unfinished. Such a list counts as stale at once, so coming back
  // sends a new request, which `stop` lets through to the usual answer.
  await user.click(screen.getByRole("tab", { name: "Devices" }));
  answer.stop();
  await user.click(screen.getByRole("tab", { name: "Likes" }));
  await screen.findByText("Velvet Foxes Club");
});
