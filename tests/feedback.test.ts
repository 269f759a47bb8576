/*
 * Drives the feedback dialog in a real browser, by form, by chat and by voice, and reads what
 * arrived straight from the store of the server behind the dashboard. Each test signs in on a page
 * of its own, replaces just the part that must fail or be silent (a request, the microphone, the
 * voice connection) and leaves the rest to the server. The replacements have to be in place before
 * the click that needs them. Each test ends by checking that the dashboard has collected no
 * problems.
 */
import { expect, test } from "vitest";
import { feedbackOf } from "../local-api/assistant/feedback.ts";
import { button, useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

/**
 * Looks the list up afresh at each call and takes its newest entry, or undefined while there is
 * none.
 */
const lastFeedback = () => feedbackOf(dashboard.server.world).all().at(-1);
const THANKS = "Your feedback has reached our team.";

test("written feedback is kept when sending fails, and arrives with the page's address", async () => {
  // The long address tests the cut: "/?from=" has 7 characters, and 248 of the 300 x's survive
  // below, which makes 255 in all.
  const page = await dashboard.openSignedIn(`/?from=${"x".repeat(300)}`);
  await button(page, "Write to us").click();
  const text = page.getByLabel("What would you like us to know?");
  await text.fill("   ");
  expect(await button(page, "Send feedback").isDisabled()).toBe(true);

  // Only the first request is aborted, so the second click on the same button reaches the server.
  await page.route("**/api/feedback", (route) => route.abort(), { times: 1 });
  await text.fill(" The calendar is lovely. ");
  await button(page, "Send feedback").click();
  await page.getByText("this may have been saved").waitFor();
  // The text stays as typed, spaces included; the trimmed form shows up only in what the server
  // stored.
  expect(await text.inputValue()).toBe(" The calendar is lovely. ");

  await button(page, "Send feedback").click();
  await page.getByText(THANKS).waitFor();
  expect(lastFeedback()).toMatchObject({ message: "The calendar is lovely.", page: `/?from=${"x".repeat(248)}` });
  await button(page, "Write to us").click();
  expect(await text.inputValue()).toBe("");
  expect(dashboard.problems).toEqual([]);
});

test("where no call can be made the chat takes over, and tries again after a failure", async () => {
  const page = await dashboard.openSignedIn();
  // Has to run before Talk is pressed. NotAllowedError is what a browser reports when the user
  // refuses the microphone.
  await page.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException("Denied", "NotAllowedError"));
  });
  await button(page, "Talk").click();
  await page.getByText("We could not use your microphone.").waitFor();
  await button(page, "Use the chat").click();

  await page.route("**/agent/stream", (route) => route.abort(), { times: 1 });
  await page.getByLabel("Your message").fill("Exports take long");
  await page.keyboard.press("Enter");
  await page.getByRole("dialog").getByRole("button", { name: "Try again" }).click();
  await button(page, "It slows me down").click();
  await button(page, "Done").click();
  await page.getByText(THANKS).waitFor();
  // The answer picked in the chat is added in brackets to the message that was typed first.
  expect(lastFeedback()?.message).toBe("Exports take long (It slows me down)");
  expect(dashboard.problems).toEqual([]);
});

/** Runs in the page: a silent microphone, and a voice service that says what it is told and has a user to listen to. */
function playVoiceService(): void {
  // Used up from the front: the greeting takes the first sentence, and the request to answer takes
  // the second.
  const heard = ["I miss a dark mode", "It's just an idea, really"];
  const channel = new EventTarget();
  // The timeout delivers each event in a later task, once the code that caused it has returned.
  const emit = (event: object) =>
    setTimeout(() => channel.dispatchEvent(new MessageEvent("message", { data: JSON.stringify(event) })));
  function send(message: string): void {
    const { text } = JSON.parse(message);
    emit({ type: "session.spoke", delta: text });
    if (/Greet|Please answer/.test(text))
      emit({ type: "session.delegated", delegation: { id: "d", pending_transcript: heard.shift() } });
  }
  // A destination node without a source yields a real audio track that carries silence, so no
  // device is needed.
  const { stream } = new AudioContext().createMediaStreamDestination();
  navigator.mediaDevices.getUserMedia = async () => stream;
  Object.assign(window, { microphone: stream.getTracks()[0] });
  // Patching the prototype reaches connections that the page makes later. The stubbed
  // setRemoteDescription also lets "answer" pass, which is no valid session description.
  Object.assign(RTCPeerConnection.prototype, {
    createDataChannel: () => Object.assign(channel, { readyState: "open", send }),
    setRemoteDescription: async () => emit({ type: "session.started" }),
  });
}

test("spoken feedback reaches the agent, whose question is asked aloud; leaving frees the microphone", async () => {
  const page = await dashboard.openSignedIn();
  // The function is sent to the page as source text, so it can't use anything from this module.
  await page.evaluate(playVoiceService);
  const microphone = (property: string) => page.evaluate(`window.microphone.${property}`);
  await page.route("**/voice/live", (route) =>
    route.fulfill({ json: { ok: true, session_id: 7, sdp: "answer", max_seconds: 300 } }),
  );
  await button(page, "Talk").click();
  await page.getByText("I have passed that on to the team.").waitFor();
  expect(lastFeedback()?.message).toBe("I miss a dark mode (Just an idea)");

  await button(page, "Mute").click();
  expect(await microphone("enabled")).toBe(false);
  // Listening starts before the click, because the request could otherwise be gone before anyone
  // waits for it.
  const transcript = page.waitForRequest("**/voice/live/transcript");
  await button(page, "Done").click();
  expect((await transcript).postDataJSON()).toMatchObject({ session_id: 7, turns: [{ role: "assistant" }] });
  // Muting only disabled the track; leaving must stop it, which is what releases the device.
  expect(await microphone("readyState")).toBe("ended");
  expect(dashboard.problems).toEqual([]);
});
