/*
 * Opens whole pages by their path against a local world and checks the backstage display from
 * outside: what it shows, how it ends, how it recovers and how its link is made. The tests change
 * the world's records directly, and the page sees this at its next read.
 */
import { act, screen, within } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { deskLinks } from "../../../local-api/desks/desks.ts";
import { cues } from "../../../local-api/people/cues.ts";
import { links, stopLink } from "../../../local-api/portals/links.ts";
import { World } from "../../../local-api/world.ts";
import { queryClient } from "@/kernel/cache/query-client";
import { fill, findDialog, openScreen, press } from "@/test/screen";

test("a display shows what is on its stage until its link is turned off", async () => {
  const world = new World();
  // Ties the desk to one stage, which is why Quay Room must be absent below.
  deskLinks(world).find("8")!.stage_id = 1;
  const day = cues(world).all(({ title }) => title === "Dress rehearsal")[0]!;
  Object.assign(day, { status: "live", actual_start: day.starts_at });
  await openScreen("/desk/demo-backstage-screen", { as: "visitor", world });
  const stage = await screen.findByRole("region", { name: "Main Hall" });
  within(stage).getByText("Dress rehearsal");
  expect(screen.queryByRole("region", { name: "Quay Room" })).toBeNull();

  stopLink(world, links(world).all(({ kind, subjectId }) => kind === "desk" && subjectId === "8")[0]!);
  // Reads again at once instead of waiting for the next ten-second poll.
  void queryClient.invalidateQueries({ predicate: ({ queryKey }) => queryKey.includes("now-next") });
  await screen.findByText("This screen's link has stopped working");
  expect(screen.queryByText("Dress rehearsal")).toBeNull();
  // The heading comes from the page's own data and not from the poll, so it outlasts the link.
  screen.getByRole("heading", { name: "Winter Lights: Opening Night" });
});

test("a display that starts before its server comes on by itself", async () => {
  // Only intervals are faked, so waits built on `setTimeout` still run in real time.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  await openScreen("/desk/demo-backstage-screen", {
    as: "visitor",
    before: ({ failNext }) => failNext("links/desk", { status: 503, times: 4 }),
  });
  // Walks the two characters of the string, so the failure must be on show twice, with 15 seconds
  // passing after each.
  for (const _ of "12") {
    await screen.findByText("This desk did not load");
    await act(() => vi.advanceTimersByTimeAsync(15_000));
  }
  await screen.findByRole("region", { name: "Main Hall" });
});

test("the link for a display is made from the running show", async () => {
  const { world } = await openScreen("/event/101/management/now-and-next");
  await press("Backstage screens");
  const dialog = await findDialog();
  await within(dialog).findByText("Behind the stages");
  await press("Make a screen link", dialog);
  await fill({ "Who uses it, or where?": "Stage left" });
  await press("Make the link");
  await screen.findByText(/We show it only once/);
  // The test never picks a kind, so the dialog itself must have set it.
  expect(deskLinks(world).all(({ name }) => name === "Stage left")).toMatchObject([{ desk_kind: "backstage_screen" }]);
});
