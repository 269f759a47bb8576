/*
 * Drives the field through a small parent that holds its value and prints it as JSON. The plan is
 * 1200 by 800 and the clicks land in plan units, so the expected parts can be worked out by hand.
 */
import { fireEvent, screen, waitFor } from "@testing-library/react";
import { useState } from "react";
import { expect, test } from "vitest";
import { showPiece } from "@/test/piece";
import { choose } from "@/test/screen";
import type { MapPoint } from "../map-geometry";
import { SiteMapPointField } from "./SiteMapPointField";

function Spot() {
  const [value, setValue] = useState<MapPoint | null>(null);
  return (
    <>
      <SiteMapPointField eventId="101" value={value} onChange={setValue} />
      <output>{JSON.stringify(value)}</output>
    </>
  );
}

test("a spot is a tap on the plan or a place's own, and can be cleared", async () => {
  const { user } = await showPiece(<Spot />, { catalogues: ["eventSiteMap"] });
  // An `output` element has the role "status", which is how the printed value is found.
  const shows = (spot: unknown) =>
    waitFor(() => expect(screen.getByRole("status").textContent).toBe(JSON.stringify(spot)));
  await user.click(await screen.findByRole("button", { name: "Pick on the map" }));
  const map = screen.getByRole("application", { name: "Pick a spot on the site map" });
  // 300 / 1200 is 0.25 and 600 / 800 is 0.75.
  fireEvent.click(map, { clientX: 300, clientY: 600 });
  await shows([0.25, 0.75]);
  // Beside the plan is its edge.
  fireEvent.click(map, { clientX: -50, clientY: 400 });
  await shows([0, 0.5]);
  await choose("Near a place on the map", "Yard gate");
  // The gate's own position, not the last tap, as parts of the plan.
  await shows([655 / 1200, 740 / 800]);
  await user.click(screen.getByRole("button", { name: "Clear" }));
  await shows(null);
});
