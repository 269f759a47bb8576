/*
 * Runs one file through the documents screen in demonstration mode: add, analyse, refile and
 * delete. The steps build on each other, and the closing check proves that none of them reached
 * the server.
 */
import { fireEvent, screen, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { findDialog, openScreen, press } from "@/test/screen";

// Vitest hoists this call above the imports, so the screen sees the demonstration mode from its
// first load.
vi.mock("@/workspace/workspace-mode", () => ({ isWorkspaceLive: false }));

test("the demonstration reads a file without sending it, files it and deletes it", async () => {
  const { sent } = await openScreen("/event/101/management/documents");
  await screen.findByText("No documents yet");
  const file = new File(["Fee"], "Selkie contract.txt");
  fireEvent.change(document.querySelector("main input[type=file]")!, { target: { files: [file] } });
  await press("Add 1 document", await findDialog());
  const row = (await screen.findByText(file.name)).closest("tr")!;
  await within(row).findByText("Analysed");
  // The file was put in Finance without being asked; the button's name carries the current module,
  // which is how the change is confirmed below.
  await press("Finance: change module", row);
  fireEvent.click(await screen.findByRole("option", { name: "No module" }));
  await within(row).findByRole("button", { name: "No module: change module" });
  await press(/More actions/, row);
  fireEvent.click(await screen.findByRole("menuitem", { name: "Delete" }));
  await press("Delete permanently", await findDialog());
  await screen.findByText("Document removed");
  await screen.findByText("No documents yet");
  // Checked last, when each step has had its chance to send a matching POST or PATCH.
  expect([...sent(/^POST.*document/), ...sent(/^PATCH.*document/)]).toEqual([]);
});
