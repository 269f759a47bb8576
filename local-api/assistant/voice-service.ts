// The voice service is played by a page: it takes the call as a peer of the dashboard, and what the user says is typed there.
import { html } from "hono/html";
import { streamSSE } from "hono/streaming";
import { Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { addOutsidePage, inlineScript } from "../outside/frame.ts";
import { table } from "../table.ts";

/**
 * 900 seconds, told to the client as max_seconds when a call begins.
 */
const MAX_SECONDS = 15 * 60;

/**
 * The userId ties a call to its owner, and the transcript route checks it before writing.
 */
export const voiceSessions = table<{ id: string; userId: string; turns: unknown[] }>();

/**
 * Sits in a template literal, so a backslash meant for the page is written twice. The page answers
 * an offer with one POST and can't send network candidates later, so it gathers them first, for
 * five seconds at most. A new offer closes the call before it.
 */
const SCRIPT = `
const [state, form, log] = ["output", "form", "ol"].map((name) => document.querySelector(name));
let peer, channel;
const send = (type, more) => channel?.readyState === "open" && channel.send(JSON.stringify({ type, ...more }));
const note = (text) => log.prepend(Object.assign(document.createElement("li"), { textContent: text }));

function obey({ data }) {
  const { event_id, text } = JSON.parse(data);
  const words = text.startsWith("Greet")
    ? "Hello, I am listening."
    : text.replace(/^Say this to the operator: /, "").replace(/ They can also approve it on screen.*/, "");
  send("session.instructions.appended", { client_event_id: event_id });
  send("session.spoke", { delta: words + " " });
  note("Voice: " + words);
}

const offers = new EventSource("/_outside/voice/offers");
offers.addEventListener("ready", () => (state.value = "Waiting for a call"));
offers.addEventListener("offer", async ({ data }) => {
  const { id, sdp } = JSON.parse(data);
  peer?.close();
  const own = (peer = new RTCPeerConnection());
  own.ondatachannel = (event) => {
    channel = event.channel;
    channel.onmessage = obey;
    channel.onclose = () => own === peer && (state.value = "Waiting for a call");
    const begin = () => {
      state.value = "On a call";
      send("session.started");
    };
    // Chromium loses now and then what is sent in a channel's first moment.
    channel.onopen = () => setTimeout(begin, 100);
  };
  await own.setRemoteDescription({ type: "offer", sdp });
  const found = new Promise((resolve) => (own.onicecandidate = ({ candidate }) => candidate || resolve()));
  await own.setLocalDescription();
  await Promise.race([found, new Promise((resolve) => setTimeout(resolve, 5000))]);
  // A browser hides its address behind a name that not every machine can look up.
  const body = own.localDescription.sdp.replaceAll(/[\\w-]+\\.local\\b/g, "127.0.0.1");
  await fetch("/_outside/voice/answers/" + id, { method: "POST", body });
});

form.onsubmit = (event) => {
  event.preventDefault();
  const words = form.words.value;
  send("session.heard", { delta: words });
  send("session.delegated", { delegation: { id: String(log.children.length), pending_transcript: words } });
  note("You: " + words);
  form.reset();
};
form.hangUp.onclick = () => send("session.closed");`;

/**
 * Brings two browsers together: the dashboard's request stays open while its offer goes to a voice
 * page as an event, and the page's answer comes back by a separate POST that completes the
 * request.
 */
export function addVoiceService(api: Api): void {
  const { app, world } = api;
  /** The open pages, of which the newest takes a call. */
  const pages = new Set<(offer: object) => unknown>();
  // From a call's id to the function that completes the dashboard's waiting request.
  const awaited = new Map<string, (sdp: string) => void>();

  app.post("/api/me/agent/voice/live", async (c) => {
    const userId = userOf(c, world).id;
    const { sdp: offer } = await c.req.json<{ sdp: string }>();
    // A Set keeps the order of insertion, so the last entry is the page opened most recently.
    const ring = [...pages].at(-1);
    const message = `Open ${new URL(c.req.url).origin}/_outside/voice in another window to take the call.`;
    // Leaves before a session is created, so a call that nobody can take leaves no row behind.
    if (!ring) return c.json({ ok: false, reason: "unavailable", message });
    const { id } = voiceSessions(world).create({ userId, turns: [] });
    const sdp = await new Promise<string>((resolve) => {
      // Must be in place before the page is rung, or a quick answer would find nobody waiting.
      awaited.set(id, resolve);
      // If the dashboard gives up, the wait ends with an empty answer; otherwise the promise could
      // stay pending and its entry would never be removed. A promise settles once, so an answer
      // after that changes nothing.
      c.req.raw.signal.addEventListener("abort", () => resolve(""));
      ring({ id, sdp: offer });
    });
    awaited.delete(id);
    return c.json({ ok: true, session_id: Number(id), sdp, max_seconds: MAX_SECONDS, minutes_left: 60 });
  });

  app.post("/api/me/agent/voice/live/transcript", async (c) => {
    const { id } = userOf(c, world);
    const { session_id, turns } = await c.req.json<{ session_id: number; turns: unknown[] }>();
    const session = voiceSessions(world).find(session_id);
    // A call that doesn't exist and one of another user get the same refusal, so the reply doesn't
    // tell which ids are taken.
    if (session?.userId !== id) throw new Refusal(404, "There is no such call");
    // Replaces the whole transcript, so the client has to send all the turns each time, not just
    // the new ones.
    session.turns = turns;
    return c.json({ ok: true });
  });

  app.get("/_outside/voice/offers", (c) =>
    streamSSE(c, async (events) => {
      // Made anew for each connection, so removing it later takes out this page alone.
      const ring = (offer: object) => events.writeSSE({ event: "offer", data: JSON.stringify(offer) });
      // Set up before anything is written, so that a page leaving at once is noticed too.
      const closed = new Promise<void>((resolve) => events.onAbort(resolve));
      pages.add(ring);
      await events.writeSSE({ event: "ready", data: "{}" });
      // The stream closes when this callback returns, so the wait is what keeps the page
      // connected.
      await closed;
      pages.delete(ring);
    }),
  );

  app.post("/_outside/voice/answers/:id", async (c) => {
    // An unknown or finished call has no entry; the body is then not even read and the reply is
    // still 204.
    awaited.get(c.req.param("id"))?.(await c.req.text());
    return c.body(null, 204);
  });

  const about = "Takes the assistant's live calls. Keep it open, call from the dashboard, and type here what you say.";
  // The script finds output, form and ol by tag and the controls by the names words and hangUp, so
  // markup and script must change together.
  addOutsidePage(
    api,
    { name: "voice", title: "Voice service", about },
    () =>
      html`<form>
          <h2><output>Connecting</output></h2>
          <p>${about}</p>
          <label>What you say <input name="words" autocomplete="off" required /></label>
          <div class="row">
            <button>Say it</button><button type="button" name="hangUp" class="quiet">Hang up</button>
          </div>
        </form>
        <ol reversed></ol>
        ${inlineScript(SCRIPT)}`,
  );
}
