/*
 * Opens the demo pack as a visitor and follows it from the day sheet to the downloads, then lets a
 * refresh fail to see that the page stays.
 */
import { act, screen, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { refresh } from "@/kernel/cache/refresh";
import { openScreen, press } from "@/test/screen";

test("an act opens its pack: its day, its journeys, its signed contract and its rider", async () => {
  const save = vi.spyOn(URL, "createObjectURL");
  const { failNext, sent } = await openScreen("/pack/demo", { as: "visitor" });
  await screen.findByText("For Juniper Vale");
  await screen.findByRole("article", { name: "Juniper Vale" });
  screen.getByRole("heading", { name: "The whole stay" });
  await screen.findByText("You and the event team have both signed.");
  await press("Download the signed copy");
  await waitFor(() => expect(save).toHaveBeenCalled());
  await press("Open Juniper Vale rider.pdf");
  // One request for the signed copy and one for the rider: both go through the same files path.
  await waitFor(() => expect(sent("GET /api/links/pack/demo/files/")).toHaveLength(2));

  // Somebody backstage without a good connection keeps what they have.
  failNext("GET /api/links/pack/demo", { times: 2 });
  // The refresh meets the failures set up above, and the page that was already loaded must outlast
  // them without the error notice.
  await act(() => refresh({ path: "links" }));
  expect(screen.getByText("For Juniper Vale")).toBeTruthy();
  expect(screen.queryByText("Your pack didn't load")).toBeNull();
});
