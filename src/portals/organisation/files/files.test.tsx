/*
 * Plays one file request through on the supplier's page, including a send whose answer gets lost,
 * and compares the screen with the records behind it.
 */
import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { chooseFile, findDialog, openScreen, press } from "@/test/screen";
import { fileRequests } from "../../../../local-api/artists/requests/file-requests.ts";

test("a team sends what it is asked for, once, and sees what became of it", async () => {
  const { world, failNext } = await openScreen("/organisation/demo-supplier", { as: "visitor" });
  // Looked up anew at each call, so it shows the target as it stands then. It is the second target
  // of request 1.
  const answer = () => fileRequests(world).find("1")!.targets[1]!;
  await press("Send a file: Risk assessment");
  const dialog = await findDialog();
  await press("Send a file", dialog);
  await within(dialog).findByText("Choose a file.");
  await chooseFile("risks.txt", "The queue on Quay Street");
  // The server saves the file but the page gets no answer, so the next press sends the same file
  // again.
  failNext("POST /api/links/organisation/demo-supplier/files", { status: 0, isCarriedOut: true });
  await press("Send a file", dialog);
  await within(dialog).findByText(/may have been saved/);
  await press("Send a file", dialog);
  await screen.findByText("risks.txt");
  expect(answer()).toMatchObject({ status: "received", files: [{ name: "risks.txt" }] });
  // Two sends reached the server, yet the history holds a single "file_added".
  expect(
    fileRequests(world)
      .find("1")!
      .history.map(({ kind }) => kind),
  ).toEqual(["created", "sent", "sent", "opened", "file_added"]);
});
