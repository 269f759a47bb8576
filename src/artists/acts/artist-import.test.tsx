/*
 * Calls importManualArtists directly, with a screen open so that its notices can be read, and
 * checks both a partial and a complete failure.
 */
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { openScreen } from "@/test/screen";
import { artists } from "../../../local-api/artists/artists.ts";
import { importManualArtists } from "./artist-import";

const POST = "POST /api/event/101/talent-bookings";

test("of several new artists those that are taken stay, and the refused ones are named", async () => {
  const { world, failNext } = await openScreen("/event/101/management/stages");
  // The shared 75 minutes mark the rows that come from this test, so that they can be counted in
  // the world.
  const entries = ["Nightjar", "Lowland", "Ida Holm"].map((name) => ({ name, setDuration: "75 min" }));
  failNext(POST, { status: 422 });
  await importManualArtists("101", entries);
  await screen.findByText("2/3 artist bookings created; 1 failed. Nightjar");
  expect(artists(world).all((row) => row.set_duration_minutes === 75)).toHaveLength(2);
  // One entry and one refusal make everything fail, which has a wording of its own.
  failNext(POST, { status: 422 });
  await importManualArtists("101", entries.slice(0, 1));
  await screen.findByText("Failed to create 1 artist booking. Please try again. Nightjar");
});
