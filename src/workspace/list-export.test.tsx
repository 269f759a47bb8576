/*
 * Takes the export dialog through two downloads, both started by setting the shared `listExport`
 * value as a section's button would. The first finds no rows and keeps the dialog open with a
 * message; the second saves a file and closes it.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import * as files from "@/kernel/downloads/save-file";
import { findDialog, openScreen, press } from "@/test/screen";
import { listExport } from "./list-export";

test("the rows of a list are downloaded, with contact details only when they are asked for", async () => {
  // Saving is replaced, so no file is written and the calls can be counted.
  const save = vi.spyOn(files, "saveDownload").mockImplementation(() => {});
  const { sent, user } = await openScreen("/event/101/management/stages");
  act(() => listExport.set({ list: "crew", ids: ["999"], filters: {} }));
  const dialog = await findDialog();
  within(dialog).getByText(/holds the 1 row/);
  await user.click(within(dialog).getByLabelText(/Include contact details/));
  within(dialog).getByText(/Contact details are private/);
  await press("Download", dialog);
  await within(dialog).findByText("There is nothing to download from this list.");
  expect(sent("POST /api/event/101/workspace/exports")).toEqual([
    { list: "crew", ids: ["999"], filters: {}, include_sensitive: true },
  ]);

  act(() => listExport.set({ list: "stages", ids: ["1"], filters: {} }));
  await press("Download", await findDialog());
  // Once for both downloads: the empty one before mustn't have saved anything.
  await waitFor(() => expect(save).toHaveBeenCalledOnce());
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
});
