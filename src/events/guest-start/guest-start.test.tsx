import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, openScreen } from "@/test/screen";

test("an unknown template opens the empty form, and a failed save says so, holds the visitor back and is made up for", async () => {
  const { user, failNext, sent } = await openScreen("/start?template=nonsense", { as: "visitor" });
  await screen.findByText("Your event is saved as you type");
  expect(screen.queryByText(/From the template/)).toBeNull();

  failNext("POST /api/guest-event-drafts/save", { status: 0, times: 2 });
  await user.type(screen.getByRole("textbox", { name: "Event name" }), "Cellar jazz");
  await screen.findByText(/We couldn't save your event/);
  await user.click(screen.getByRole("link", { name: "Sign in" }));
  await waitFor(() => expect(sent("POST /api/guest-event-drafts/save")).toHaveLength(2));
  await screen.findByText(/We couldn't save your event/);

  await fill({ City: "Leeds" });
  await screen.findByText("Saved");
});
