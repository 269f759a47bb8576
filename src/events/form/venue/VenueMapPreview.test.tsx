/*
 * Checks the map preview against a stubbed `google` global, and its message when there is no map
 * to be had.
 */
import { render, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { loadTexts, withTexts } from "@/test/texts";
import { VenueMapPreview } from "./VenueMapPreview";

// Removes the stub, so that the second test runs without it.
afterEach(() => void vi.unstubAllGlobals());

async function show(latitude: number | string, longitude: number | string) {
  const wrapper = withTexts(await loadTexts(["events"]));
  return render(<VenueMapPreview latitude={latitude} longitude={longitude} />, { wrapper });
}

it("keeps one marker on the venue, and none without a whole position", async () => {
  const markers: { map: unknown; position: unknown }[] = [];
  class Map {
    setCenter() {}
    setZoom() {}
  }
  // A constructor that returns an object yields that object from `new`, so later writes to
  // `position` and `map` show up in `markers`.
  function AdvancedMarkerElement(options: (typeof markers)[number]) {
    markers.push(options);
    return options;
  }
  vi.stubGlobal("google", { maps: { places: {}, Map, marker: { AdvancedMarkerElement } } });
  const shown = () => markers.filter(({ map }) => map).map(({ position }) => position);

  // Degrees may come as text, and a longitude of 0 is a real position.
  const { rerender } = await show("51.5", 0);
  await waitFor(() => expect(shown()).toEqual([{ lat: 51.5, lng: 0 }]));
  rerender(<VenueMapPreview latitude={48} longitude={2} />);
  await waitFor(() => expect(shown()).toEqual([{ lat: 48, lng: 2 }]));
  rerender(<VenueMapPreview latitude={48} longitude="" />);
  await waitFor(() => expect(shown()).toEqual([]));
  // The marker was moved for the second position, not made again.
  expect(markers).toHaveLength(1);
});

it("says so when maps can't be loaded", async () => {
  await show(1, 2);
  expect(await screen.findByText("The map isn't available right now.")).toBeTruthy();
});
