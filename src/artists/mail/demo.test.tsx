/*
 * Walks through the inbox and the meetings with the workspace set to not live, and checks that
 * replies, tasks and the notetaker all show their results on screen while no request for them goes
 * out.
 */
import { screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";

// Vitest lifts this above the imports, so the screens already load with the mocked value.
vi.mock("@/workspace/workspace-mode", () => ({ isWorkspaceLive: false }));

test("in the demonstration email and calls can be worked with, and nothing is sent", async () => {
  const { sent, user } = await openScreen("/event/101/management/inbox?thread=thread-1");
  await press("Add as task: Pay the deposit");
  await screen.findByText("Task created");
  // Several files can carry this button; the first is the one expected to turn into a link.
  await user.click((await screen.findAllByRole("button", { name: "Add to documents" }))[0]!);
  await screen.findByRole("link", { name: "Paper Lanterns contract.pdf" });
  await fill({ "Reply by email": "At three." });
  await press("Send reply");
  await screen.findByText("At three.", { selector: "p" });

  await user.click(await screen.findByRole("link", { name: "Meetings" }));
  await press(/Production call/);
  await press("Add as task: Book the second generator");
  await press("Send the notetaker");
  await fill({ "Call link": "https://zoom.us/j/1", "Name of the call": "Sound call" }, await findDialog());
  await press("Send the notetaker", await findDialog());
  await screen.findByText('The notetaker will join "Sound call".');
  // Stands last so that it covers each step above.
  expect(sent(/(POST|PATCH) .*(threads|meetings|tasks)/)).toEqual([]);
});
