/*
 * Clicks through the sections of one event and counts the views sent to the server.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { openScreen } from "@/test/screen";

test("each section is recorded as it is opened, also when one comes back to it", async () => {
  const { user, sent } = await openScreen("/event/101/details");
  // The opening of details and the first three clicks make four views; the last click repeats
  // tickets and must add none.
  for (const section of ["tickets", "details", "tickets", "tickets"]) {
    const links = await screen.findAllByRole("link");
    await user.click(links.find((link) => link.getAttribute("href") === `/event/101/${section}`)!);
    await (section === "tickets"
      ? screen.findByRole("heading", { name: "Balcony" })
      : screen.findByLabelText(/^Event Name/));
  }
  await waitFor(() => expect(sent("POST /api/me/recent-events/101/view")).toHaveLength(4));
});
