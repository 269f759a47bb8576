/*
 * Measures how long a typed letter takes to be drawn while the assistant streams an answer. A
 * script installed before the page loads replaces `fetch`, so the history and the answer are made
 * up in the browser and other requests go through. The run then opens the assistant, sends a
 * question and types until the log stops being busy.
 */
import { signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

const LINE = "- **Tickets** for [the opening night](/event/101/orders) sell well, and *more* will go by Friday.\n\n";

// Runs in the page: the assistant remembers 500 messages, and answers 20,000 characters at a model's pace.
function playLongConversation(line) {
  // Taken before the replacement below, which would otherwise call itself for requests that it
  // passes on.
  const { fetch } = window;
  const messages = Array.from({ length: 500 }, (_, at) => ({ role: at % 2 ? "assistant" : "user", content: line }));
  // The line has 99 characters, so it is repeated 203 times and cut into 402 pieces. The `s` flag
  // lets a piece hold line breaks, which would otherwise be lost.
  const pieces = line.repeat(20_000 / line.length + 1).match(/.{1,50}/gs);
  const answer = {
    async pull(stream) {
      await new Promise((resolve) => setTimeout(resolve, 10));
      const text = pieces.shift();
      const [event, data] = text ? ["text_delta", { text }] : ["done", { reason: "end_turn" }];
      stream.enqueue(new TextEncoder().encode(`event: ${event}\ndata: ${JSON.stringify(data)}\n\n`));
      if (!text) stream.close();
    },
  };
  window.fetch = async (address, options) => {
    if (String(address).includes("conversation_messages")) return Response.json({ data: { messages } });
    if (!String(address).endsWith("agent/stream")) return fetch(address, options);
    return new Response(new ReadableStream(answer), { headers: { "Content-Type": "text/event-stream" } });
  };
  const tabs = [{ id: "long", title: "Long", conversationId: "long" }];
  localStorage.setItem("ksa-agent-tabs-v1:1", JSON.stringify({ tabs, activeTabId: "long" }));
}

/** Typing in the composer while a long answer streams into a full log: nine letters in ten are drawn within this. */
export const measureAssistant = (browser, url) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.addInitScript(playLongConversation, LINE);
    await page.goto(`${url}/event/101/tickets`);
    await page.getByRole("button", { name: "Orin assistant" }).click();
    await page.locator("[role=log] > :nth-child(500)").waitFor();
    await page.locator("[data-ksa-panel] textarea").fill("Tell me everything");
    await page.keyboard.press("Enter");
    const times = await page.evaluate(async () => {
      const taken = [];
      const type = () => document.execCommand("insertText", false, "a");
      while (document.querySelector("[role=log][aria-busy=true]"))
        taken.push(await window.timeUntilDrawn(type, () => true));
      return taken.toSorted((one, other) => one - other);
    });
    // Of 200 sorted times this takes index 180.
    return { letter: times[Math.floor(times.length * 0.9)] };
  });
