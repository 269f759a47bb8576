/*
 * Runs the site map's writes for event 101 and reads the map again after them to see what the
 * server kept. openMap mounts a component that only holds the hook, and returns its writes
 * together with a fresh read. Both tests end by writing from an outdated reading, which has to be
 * refused with a 409.
 */
import { act } from "@testing-library/react";
import { expect, test } from "vitest";
import { readAnswer } from "@/kernel/api/record";
import { apiClient } from "@/kernel/api/api-client";
import { showPiece } from "@/test/piece";
import { SiteMapData, useSiteMapWrites } from "./site-map";

/**
 * The hook's result is replaced on each render, so writes is a function: called late, it gives the
 * newest one.
 */
async function openMap() {
  const held: { writes?: ReturnType<typeof useSiteMapWrites> } = {};
  function Holder() {
    held.writes = useSiteMapWrites("101");
    return null;
  }
  await showPiece(<Holder />, { catalogues: ["eventSiteMap"] });
  const read = async () => readAnswer(SiteMapData, await apiClient.get("event/101/site-map"));
  return { writes: () => held.writes!, read };
}

/** As much of a PNG as tells its size. */
function pngOf(width: number, height: number): File {
  const head = new DataView(new ArrayBuffer(33));
  // Each word takes four bytes, so the width lands at byte 16 and the height at byte 20, where a
  // PNG header has them. setUint32 writes the high byte first, as PNG requires.
  [0x89504e47, 0x0d0a1a0a, 13, 0x49484452, width, height].forEach((word, place) => head.setUint32(place * 4, word));
  return new File([head], "yard.png", { type: "image/png" });
}

test("a place is drawn and moved, and what attendees see is out of date until it is published again", async () => {
  const { writes, read } = await openMap();
  // Published before anything is drawn, so that the later changes have a published map to put out
  // of date.
  await act(async () => writes().publish((await read()).map));
  const drawn = { kind: "point" as const, points: [[0.5, 0.25]] as [number, number][], name: "Cash desk" };
  const place = (await act(() => writes().addPlace({ ...drawn, icon: "info", itemType: "Money" })))!;
  expect(place).toMatchObject({ ...drawn, icon: "info", itemType: "Money", version: 1 });

  await act(() => writes().changePlace({ place, changes: { points: [[0.5, 0.5]], stageId: "1" } }));
  const { map, items } = await read();
  expect(map).toMatchObject({ isPublished: true, publicOutOfDate: true });
  expect(items.find(({ id }) => id === place.id)).toMatchObject({ points: [[0.5, 0.5]], stageId: "1", version: 2 });

  // Based on what was shown before the move.
  const stale = { response: { status: 409 } };
  // The place still says version 1 while the server is at 2 since the move.
  await expect(act(() => writes().changePlace({ place, changes: { name: "Bank" } }))).rejects.toMatchObject(stale);
  await expect(act(() => writes().removePlace(place))).rejects.toMatchObject(stale);
});

test("a new plan brings its size and leaves the places, and a plan for an older map is refused", async () => {
  const { writes, read } = await openMap();
  const { map, items } = await read();
  await act(() => writes().uploadPlan({ map, file: pngOf(3000, 2000) }));
  const after = await read();
  expect(after.map.plan).toMatchObject({ width: 3000, height: 2000 });
  // The items are compared whole, so a place that was shifted or given a new version by the upload
  // would fail here.
  expect(after.items).toEqual(items);
  // The map is still the reading from before the first upload, so its version is behind the 2 that
  // the refusal reports.
  const refused = act(() => writes().uploadPlan({ map, file: pngOf(10, 10) }));
  await expect(refused).rejects.toMatchObject({ response: { status: 409, data: { data: { version: 2 } } } });
});
