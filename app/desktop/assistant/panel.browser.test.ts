/*
 * Drives the assistant's chat in a signed-in tab of a desktop shell that each test starts for
 * itself. The first test follows one run into the list of past runs, through search and its stored
 * screenshot to deletion. The second reloads the tab in the middle of a run, once where the run
 * must carry on and once where it must stop with a notice. The steps build on each other, so their
 * order matters.
 */
import { expect, test } from "vitest";
import { clientTool, say } from "../../../local-api/assistant/assistant-scripts.ts";
import { teachAssistant } from "../../../local-api/assistant/assistant.ts";
import { press } from "../../../tests/ticketsPage.ts";
import { signIn, startShell } from "../test-shell";

/** Runs in the page: how many pixels of a picture are as dark as text. */
function inkOf(picture: HTMLImageElement): number {
  const { naturalWidth: width, naturalHeight: height } = picture;
  // A picture that hasn't loaded has no width. Returning 0 lets the poll below try again.
  if (!width) return 0;
  const canvas = new OffscreenCanvas(width, height).getContext("2d")!;
  canvas.drawImage(picture, 0, 0);
  // The upper half: a notice stands at the foot of the window.
  const { data } = canvas.getImageData(0, 0, width, height / 2);
  // Each pixel is four numbers, red first, so only every fourth index is tested. The three colours
  // add up to 765 at most: a grey of 50 gives 150 and counts, one of 80 gives 240 and doesn't.
  return data.filter((red, at) => at % 4 === 0 && red + data[at + 1]! + data[at + 2]! < 200).length;
}

test("a run in a desktop tab is found among the past runs, with its screenshot, until they are deleted", async () => {
  const tab = await (await startShell()).tab();
  const { page } = tab;
  await signIn(tab);
  await press(page, "Orin assistant");
  await press(page, "Fill the window");
  await page.getByLabel("Message to Orin").fill("Look at this");
  await page.keyboard.press("Enter");
  await page.getByText("Finished", { exact: true }).waitFor();

  await press(page, "Past runs");
  await page.getByPlaceholder("Search 1 past run").fill("cancel");
  await page.getByText("No past runs match your search.").waitFor();
  // The spaces and capitals must make no difference to the search, since the message was "Look at
  // this".
  await page.getByPlaceholder("Search 1 past run").fill(" LOOK ");
  await page.getByRole("button", { name: /Look at this.*1 tool call/ }).click();
  await page.getByText("I have had a look at this tab.").waitFor();
  const screenshot = page.getByAltText("Screenshot of this step");
  await expect.poll(() => screenshot.evaluate(inkOf)).toBeGreaterThan(1000);

  await press(page, "All runs");
  await press(page, "Delete past runs");
  await page.getByText("Delete past runs?").waitFor();
  // The button that opened this question has the same name, so the last one in the page is taken.
  await page.getByRole("button", { name: "Delete past runs" }).last().click();
  await page.getByText("No past runs yet.").waitFor();
});

test("a run goes on in its chat while its tab is loaded anew, except one that has asked something", async () => {
  const shell = await startShell();
  const tab = await shell.tab();
  const { page } = tab;
  // The reload comes first, so the question and the closing words can only appear if the run has
  // outlived the page it began in.
  teachAssistant(shell.server.world, "Start over", function* () {
    yield* clientTool("desktop_reload");
    yield* clientTool("request_help", { question: "Are you still there?" });
    yield* say("So am I.");
  });
  await signIn(tab);
  await press(page, "Orin assistant");
  async function ask(prompt: string) {
    await page.getByLabel("Message to Orin").fill(prompt);
    await page.keyboard.press("Enter");
  }
  await ask("Start over");
  await page.getByPlaceholder("Enter your answer").fill("Yes");
  await page.keyboard.press("Enter");
  await page.getByText("So am I.").waitFor();

  await ask("Send the email");
  await page.getByRole("button", { name: "Approve", exact: true }).waitFor();
  // The run is waiting for an approval at this point. After the reload it isn't taken up again,
  // and the chat warns that the email may have gone out.
  await page.reload();
  await page.getByText("it may have gone through").waitFor();
  await ask("Where am I?");
  // A new message must still work after that, and its answer must appear exactly once.
  await expect.poll(() => page.getByText("You are on").count()).toBe(1);
});
