/*
 * Takes a queued export through its button and banner as a user would, with the hook, the storage
 * and the local API behind them. Each test mounts the same small component; unmounting and
 * mounting it again stands for a reload, since the task's id lives on in localStorage. The last
 * test checks the download address by itself.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { showPiece } from "@/test/piece";
import { MINUTE } from "../../../local-api/clock";
import { queueExport } from "../../../local-api/kernel/export-tasks";
import { USERS } from "../../../local-api/seed";
import { World } from "../../../local-api/world";
import { apiClient } from "../api/api-client";
import { toTrustedDownload } from "./export-task";
import { ExportBanner, ExportButton } from "./ExportBanner";
import { useQueuedExport } from "./useQueuedExport";

/**
 * Button and banner share one hook result. The matches test is what makes a stored task of another
 * type count as foreign.
 */
function Guests({ start }: { start: () => Promise<string> }) {
  const guests = useQueuedExport({ key: ["guests-export", "101"], start, matches: ({ type }) => type === "guests" });
  return (
    <>
      <ExportButton of={guests} />
      <ExportBanner of={guests} />
    </>
  );
}

/**
 * The key as the hook joins it: the name, then the user, who is "signed-out" while the store holds
 * none, then the rest of the key.
 */
const STORED = "guests-export:signed-out:101";
/**
 * Overrides come last, so a test can change the owner or the type.
 */
const queue = (world: World, more = {}) =>
  queueExport(world, { userId: USERS.owner.id, type: "guests", file: new File(["Ann"], "guests.csv"), ...more });
const button = (name: string) => screen.findByRole<HTMLButtonElement>("button", { name });

test("an export is started, outlives a reload, and is downloaded", async () => {
  // The download sends the window to the file's address; replaced here, so that the address can be
  // read instead.
  const assign = vi.spyOn(location, "assign").mockImplementation(() => {});
  const world = new World();
  const page = <Guests start={async () => queue(world)} />;
  const first = await showPiece(page, { world });
  await first.user.click(await button("Export"));
  await screen.findByText("We are preparing your file.");
  expect((await button("Export")).disabled).toBe(true);

  first.unmount();
  // The same world is used again, so the task that was queued before the unmount is finished when
  // the second page asks for it.
  world.clock.advance(MINUTE);
  const { user, failNext } = await showPiece(page, { world });
  // Who comes back for it later must see what it can't hold.
  await screen.findByText(/^It has everything up to \d/);
  // Fails the request for the download address once. The task itself is still complete, so the
  // banner keeps its Download button and the second click succeeds.
  failNext("POST /api/export-tasks", { status: 409, code: "export_expired" });
  await user.click(await button("Download"));
  await screen.findByText("This export has expired. Start a new export.");
  await user.click(await button("Download"));
  await waitFor(() => expect(assign).toHaveBeenCalled());
  expect(await (await fetch(assign.mock.calls[0]![0])).text()).toBe("Ann");
  await user.click(await button("Close"));
  // Closing must remove both entries, the task's id and the time of its start.
  expect(localStorage).toHaveLength(0);
});

test("a refused check and a refused start say why, and another export's task is forgotten", async () => {
  const world = new World();
  const page = <Guests start={() => apiClient.post("guests-export").then(String)} />;
  // The task exists but belongs to another user, so its check is refused.
  localStorage.setItem(STORED, queue(world, { userId: USERS.admin.id }));
  const { user, failNext, unmount } = await showPiece(page, { world });
  await screen.findByText("We could not find this export. Start a new one.");
  // The message stays on the page while the stored id is already gone, so a reload would not bring
  // the refusal back.
  expect(localStorage.getItem(STORED)).toBeNull();
  failNext("POST /api/guests-export", { status: 429 });
  await user.click(await button("Export"));
  await screen.findByText(/You started a lot of exports/);

  unmount();
  // This task may be read by its user, but its type fails the matches test: it is dropped without
  // a word.
  localStorage.setItem(STORED, queue(world, { type: "orders" }));
  await showPiece(page, { world });
  await waitFor(() => expect(localStorage.getItem(STORED)).toBeNull());
  expect(screen.queryByRole("status")).toBeNull();
});

test("Download says so when a finished export has no file", async () => {
  const { user } = await showPiece(<Guests start={async () => "7"} />);
  const data = { id: "7", type: "guests", status: "completed", actions: [] };
  // From here on every request is answered with a finished task that has no actions. The click on
  // Download then finds no action and reports the problem without sending a request.
  vi.spyOn(globalThis, "fetch").mockImplementation(async () => Response.json({ data }));
  await user.click(await button("Export"));
  await user.click(await button("Download"));
  await screen.findByText("This export has no file to download. Start a new export.");
});

test("only the platform's own download path is trusted", () => {
  const good = `${location.origin}/api/exports/download/${"a".repeat(64)}`;
  expect(toTrustedDownload(good)).toBe(good);
  // Another host, and a user name put before the right host: neither begins with the platform's
  // own origin.
  const elsewhere = [good.replace(location.host, "files.example"), good.replace("//", "//ann@")];
  // After the path come exactly 64 lower-case hex digits. A query, a fragment, a slash, a 65th
  // digit or a capital A each break that.
  for (const bad of [...elsewhere, `${good}?a`, `${good}#`, `${good}/`, `${good}a`, `${good.slice(0, -1)}A`])
    expect(() => toTrustedDownload(bad)).toThrow("not a trusted");
});
