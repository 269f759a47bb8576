/*
 * Tests speaking to the assistant, first as a recorded message and then as a live call. Sound
 * comes from an oscillator put in place of the microphone, whose track and audio clock are left on
 * the window for the tests to read. In the call, a second browser page plays the voice service:
 * words typed there count as spoken, and its text shows what the service was told.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { voiceSessions } from "../local-api/assistant/voice-service.ts";
import { button, useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

/** Runs in the page: a microphone that hums. */
function lendMicrophone(): void {
  // The function is sent to the browser as source text, so it can use only what exists in the page
  // and nothing from this module.
  navigator.mediaDevices.getUserMedia = async () => {
    const sound = new AudioContext();
    const [hum, microphone] = [sound.createOscillator(), sound.createMediaStreamDestination()];
    hum.connect(microphone);
    hum.start();
    Object.assign(window, { microphone: microphone.stream.getTracks()[0], sound });
    return microphone.stream;
  };
}

async function openPanel(path: string): Promise<Page> {
  const page = await dashboard.openSignedIn(path);
  // The replacement lives in the loaded document, so it has to follow the navigation, and a full
  // page load would remove it.
  await page.evaluate(lendMicrophone);
  await page.locator('[data-ksa-panel="floating-button"]').click();
  return page;
}

async function record(page: Page): Promise<void> {
  await button(page, "Record a voice message").click();
  await page.getByText("Recording…").waitFor();
  // Each recording makes a new audio context whose clock starts at 0, so this waits for more than
  // half a second of sound in the current one.
  await expect.poll(() => page.evaluate("window.sound.currentTime"), { timeout: 10_000 }).toBeGreaterThan(0.5);
}

test("a spoken turn carries the page and the files of its beginning, and a failure gives the files back", async () => {
  const page = await openPanel("/event/101/notes");
  const flyer = { name: "flyer.png", mimeType: "image/png", buffer: Buffer.from("picture") };
  await page.locator('[data-ksa-panel] input[type="file"]').setInputFiles(flyer);
  await button(page, "Remove flyer.png").waitFor();
  await page.route("**/agent/voice", (route) => route.abort(), { times: 1 });
  await record(page);
  await button(page, "Stop and send the voice message").click();
  await page.getByText("Your voice message was not sent.").waitFor();
  await button(page, "Remove flyer.png").waitFor();

  await record(page);
  // Going through the router changes the page without loading the document again, so the recording
  // runs on.
  await page.evaluate(`window.__ksRouter.push("/event/103/notes")`);
  await button(page, "Stop and send the voice message").click();
  // The reply must link to event 101, where the recording began, though it was sent from the page
  // of event 103.
  const name = dashboard.server.world.events.find("101")?.displayName;
  await page.getByRole("log").getByRole("link", { name }).first().waitFor();
  expect(await button(page, "Remove flyer.png").count()).toBe(0);
  expect(await page.evaluate("window.microphone.readyState")).toBe("ended");
  expect(dashboard.problems).toEqual([]);
});

test("in a live call agreement approves nothing, and the phrase does", async () => {
  const { world, url } = dashboard.server;
  world.events.change("103", { status: "unpublished" });
  const page = await openPanel("/event/103/notes");
  // No voice window is open yet, so this first press only brings up the instruction. The call
  // starts with the second press, once the service is waiting.
  await button(page, "Start a call").click();
  await page.getByText("/_outside/voice in another window").waitFor();

  const service = await page.context().newPage();
  await service.goto(`${url}/_outside/voice`);
  await service.getByText("Waiting for a call").waitFor();
  async function say(words: string): Promise<void> {
    await service.getByLabel("What you say").fill(words);
    await service.keyboard.press("Enter");
  }
  await button(page, "Start a call").click();
  await page.getByText("Hello, I am listening.").waitFor();

  await say("Publish event 103");
  await page.getByText("To approve, say “Approve: Publish event”").waitFor();
  await say("Yes, go ahead");
  // Counting starts at 0, so this waits for the second such line, the one that answers "Yes, go
  // ahead". Checking the status sooner could miss a wrong publication.
  await service.getByText("you need their approval").nth(1).waitFor();
  expect(world.events.find("103")?.status).not.toBe("published");
  // The colon is missing, the case differs and there is a full stop, yet it counts as the phrase
  // asked for.
  await say("Approve publish event.");
  await service.getByText("is now published").waitFor();
  expect(world.events.find("103")?.status).toBe("published");

  await button(page, "End call").click();
  // The conversation reaches the store some time after the call ends, hence the polling of the
  // newest session.
  await expect
    .poll(() => voiceSessions(world).all().at(-1)?.turns, { timeout: 10_000 })
    .toContainEqual({ role: "user", text: "Yes, go ahead" });
  expect(await page.evaluate("window.microphone.readyState")).toBe("ended");

  await page.getByPlaceholder("Ask Orin anything").fill("Enable refunds");
  await page.keyboard.press("Enter");
  await button(page, "Refuse").waitFor();
  // The approval was already pending from the typed request, so the call has to pick it up. The
  // button still decides it while the call runs.
  await button(page, "Start a call").click();
  await page.getByText("To approve, say").waitFor();
  await button(page, "Refuse").click();
  await page.getByRole("log").getByText("I have changed nothing.").waitFor();
  await say("Upload an image");
  await service.getByText("Which image should Orin upload? Choose the file on screen.").waitFor();
  await button(page, "End call").click();
  // Ending the call leaves the run waiting for its file. It is stopped so that the next message
  // can be sent.
  await button(page, "Stop").click();

  await page.getByPlaceholder("Ask Orin anything").fill("Ask me");
  await button(page, "Send").click();
  await page.getByText("Usually sells best").waitFor();
  await button(page, "Start a call").click();
  await service.getByText("Which day? Please answer").waitFor();
  // The question came from a typed message, and the spoken answer shows up in the same chat as if
  // it had been chosen there.
  await say("Saturday");
  await page.getByRole("log").getByText("You chose: Saturday").waitFor();
  expect(dashboard.problems).toEqual([]);
});
