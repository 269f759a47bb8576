/*
 * Walks through the tasks screen with the workspace not live: accepts a suggestion, assigns the
 * new task, and checks that neither step sent a request to create or change tasks.
 */
import { screen, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { choose, findDialog, openScreen, press } from "@/test/screen";

// Vitest hoists this call above the imports, so the screen's modules already see the mocked value
// when they load.
vi.mock("../workspace-mode", () => ({ isWorkspaceLive: false }));

test("in the demonstration, suggestions become tasks without a word to the server", async () => {
  const { sent, user } = await openScreen("/event/101/management/tasks");
  await press("Review");
  const dialog = await findDialog();
  const before = within(dialog).getAllByRole("listitem").length;
  // Kept before accepting, because the title is the only thing that leads from the suggestion to
  // the new task's link and row.
  const title = within(dialog).getAllByRole("heading", { level: 3 })[0]!.textContent!;
  await press("Accept task", within(dialog).getAllByRole("listitem")[0]);
  // Waits until the count has dropped by one; the optional "s" also matches when a single
  // suggestion is left.
  await within(dialog).findByText(new RegExp(`^${before - 1} tasks? suggested`));
  await user.keyboard("{Escape}");
  await user.click(await screen.findByRole("link", { name: title }));
  await choose("Assignee", "Callum Reid", await findDialog());
  await press("Save", await findDialog());
  await vi.waitFor(() => expect(screen.getByRole("row", { name: new RegExp(title) }).textContent).toContain("Callum"));
  expect([...sent("POST /api/event/101/tasks"), ...sent("PATCH /api/event/101/tasks")]).toEqual([]);
});
