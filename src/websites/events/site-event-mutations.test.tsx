/*
 * Runs a website's event mutations against a `World` and compares two views of the order: the one
 * in the query cache and the one the world holds. `open` builds a fresh world with three chosen
 * events, mounts a panel that hands its mutations to the tests, and fills the cache, so each test
 * calls it first.
 */
import { act, screen, waitFor } from "@testing-library/react";
import { useEffect } from "react";
import { expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { shownToasts } from "@/kit/popups/toast";
import { showPiece } from "@/test/piece";
import { press } from "@/test/screen";
import { chosen, chosenEvents, ofSite } from "../../../local-api/websites/records.ts";
import { World } from "../../../local-api/world.ts";
import { ConflictChoiceProvider } from "../saving/ConflictChoiceProvider";
import { firstSiteEventsQuery } from "../sites/site-queries";
import { useSiteEventMutations } from "./useSiteEventMutations";

/**
 * Set anew after each render of `Panel`, so a test calls the mutations of the latest render. It is
 * undefined until `open` has mounted the panel.
 */
let changes: ReturnType<typeof useSiteEventMutations>;

function Panel() {
  const mutations = useSiteEventMutations("10", "2");
  useEffect(() => void (changes = mutations));
  return null;
}

async function open() {
  const world = new World();
  // The place is the array index: "101" gets 0, "102" gets 1 and "107" gets 2. A record's own id
  // is the event id with a 2 in front, hence "2102" for the one removed further down.
  for (const [place, id] of ["101", "102", "107"].entries()) chosenEvents(world).add(chosen(`2${id}`, "2", id, place));
  const piece = await showPiece(
    <ConflictChoiceProvider>
      <Panel />
    </ConflictChoiceProvider>,
    { world, catalogues: ["websiteBuilder"] },
  );
  // `changeLists` leaves an entry alone that was never loaded, so without this read a move would
  // show nothing in `shown`.
  await queryClient.fetchQuery(firstSiteEventsQuery("10", "2"));
  return { ...piece, order: () => ofSite(chosenEvents, world, "2").map((row) => row.shop_product_id) };
}
const shown = () => queryClient.getQueryData(firstSiteEventsQuery("10", "2").queryKey)!.map((row) => row.shopProductId);

test("a moved event shows in its new place at once, and goes back when that fails", async () => {
  const { hold, failNext, order } = await open();
  // While the request is held, the new order can't come from an answer, only from the change made
  // in the cache.
  const release = hold("/position");
  const moving = changes.moveEvent({ eventId: "107", position: 0 });
  await waitFor(() => expect(shown()).toEqual(["107", "101", "102"]));
  release();
  await moving;
  expect(order()).toEqual(["107", "101", "102"]);
  expect(shownToasts().at(-1)?.message).toBe("Event moved to position 1");

  failNext("/position", { status: 422 });
  await act(() => changes.moveEvent({ eventId: "102", position: 0 }).catch(() => {}));
  expect(order()).toEqual(["107", "101", "102"]);
});

test("a kept order takes in what a colleague has added and leaves out what is gone", async () => {
  const { world, order } = await open();
  chosenEvents(world).remove("2102");
  chosenEvents(world).add(chosen("2108", "2", "108", 3));
  // The order still names "102", which is gone, and doesn't know "108". Fitted to the server's
  // list it becomes 107, 101 and then 108.
  const sorting = changes.reorderEvents(["107", "102", "101"]);
  await screen.findByRole("dialog");
  await press("Keep my version");
  await sorting;
  expect(order()).toEqual(["107", "101", "108"]);
});

test("an own ticket link adds its event once, another one is told apart", async () => {
  const { world, order } = await open();
  const { slug } = world.events.find("101")!;
  const add = (link: string) => act(() => changes.addEventFromLink(link));
  expect(await add(`https://kestrune.example/event/${slug}`)).toMatchObject({ kind: "attached" });
  expect(order()).toHaveLength(3);
  const elsewhere = "https://tickets.example/42";
  expect(await add(elsewhere)).toEqual({ kind: "external", externalUrl: elsewhere });
});
