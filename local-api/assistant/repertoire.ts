// Which script answers a turn.
import { randomUUID } from "node:crypto";
import type { AgentTurnBody } from "../../src/assistant/protocol/turn-protocol.ts";
import { showAdPreviews } from "./ad-previews.ts";
import { clientTool, say, serverTool, type Repertoire, type Script } from "./assistant-scripts.ts";
import { changingScripts, draftFromFlyer } from "./changing-scripts.ts";
import { feedbackScript } from "./feedback.ts";
import { onboardingScript } from "./onboarding.ts";
import { readingScripts } from "./reading-scripts.ts";
import { aboutEvent, eventsOf, linkTo } from "./subjects.ts";

/**
 * Shared by the answers on what is required and on the current step, so both say the same.
 */
const NEEDED =
  "A draft needs only a **name** and a **brand**. To be published it also needs a **start** and an **end**.";

/**
 * Mostly scripts that act through the browser: clientTool hands back the tab's result, and each
 * script turns a failure into a sentence instead of throwing.
 */
const pageScripts: Repertoire = [
  [
    /\bfail\b/i,
    function* () {
      // Some text goes out first, so the error arrives in the middle of an answer.
      yield* say("Let me see. ");
      yield { event: "error", data: { message: "The assistant is overloaded. Try again in a moment." } };
    },
  ],
  [
    /\b(look|screenshot)\b/i,
    function* () {
      const { ok, error } = yield* clientTool("computer", { action: "screenshot" });
      yield* say(ok ? "I have had a look at this tab." : `I can't see this tab: ${error}`);
    },
  ],
  [
    /\bvideo\b/i,
    function* () {
      // A fresh key for each turn makes a repeated request count as a new import, not as a retry
      // of the last.
      const input = { campaign_id: 1, copy_source_ad_id: 1, idempotency_key: randomUUID() };
      const { ok, error } = yield* clientTool("upload_meta_ads_video_import", input);
      yield* say(ok ? "Your video is in the campaign, ready for your review." : String(error));
    },
  ],
  [
    /\b(upload|image)\b/i,
    function* () {
      const { ok, data, error } = yield* clientTool("upload_image");
      yield* say(ok ? `Your image is at ${String(data?.image_url)}` : String(error));
    },
  ],
  [
    /\bask\b/i,
    function* () {
      const options = [{ label: "Friday" }, { label: "Saturday", description: "Usually sells best" }];
      const { ok, summary } = yield* clientTool("ask_user_question", {
        header: "Day",
        question: "Which day?",
        options,
      });
      // Without an answer to the question the turn still ends normally.
      yield* say(ok ? `You chose: ${summary}` : "We can decide that later.");
    },
  ],
  [/\bcarry on\b/i, () => say("What you approved stands as the log above says. Tell me what is still missing.")],
  [/\bad previews?\b/i, showAdPreviews],
  [
    /^(open|go to|take me to)\b/i,
    aboutEvent("event.view", function* ({ turn }, event) {
      // The first of the three words in the prompt picks the page: "Open the orders of Gala" leads
      // to orders, "Open Gala" to details.
      const page = /\b(orders|tickets|settings)\b/.exec(turn.prompt)?.[1] ?? "details";
      const { ok, error } = yield* clientTool("desktop_navigate", { path: `/event/${event.id}/${page}` });
      yield* say(ok ? `I have opened ${linkTo(event, page)}.` : String(error));
    }),
  ],
  [
    /\bvenue\b/i,
    function* ({ turn }) {
      // The lazy group leaves out a closing full stop or question mark: "Find a venue called Town
      // Hall." searches for "Town Hall". With nothing after the word, it searches for "Hall".
      const query = /\bvenue (?:called |in )?(.+?)[.?]?$/i.exec(turn.prompt)?.[1] ?? "Hall";
      const { data, error } = yield* clientTool("search_venues", { query });
      const [first] = (data?.candidates ?? []) as { place_id: string; name: string; secondary_text: string }[];
      // Covers a failed search and an empty one alike; only the first has an error to show.
      if (!first) return yield* say(error ?? "I found no such venue.");
      // Resolving needs the place_id of a candidate, so it has to follow the search.
      const resolved = yield* clientTool("resolve_venue", { place_id: first.place_id });
      yield* say(resolved.error ?? `The best match is **${first.name}**, ${first.secondary_text}.`);
    },
  ],
  [/\brequired\b/i, () => say(NEEDED)],
  [
    /\bwhere am I\b|\bthis step\b/i,
    function* ({ turn }) {
      const { data } = yield* clientTool("get_dashboard_context");
      // The path that the tab reports now wins over the one sent with the turn, which may be out
      // of date.
      const path = data?.path ?? turn.context?.path ?? "/";
      yield* say(`You are on \`${String(path)}\`. ${/step/i.test(turn.prompt) ? NEEDED : ""}`);
    },
  ],
];

/**
 * The last resort, when neither stage, words nor attachment point to a script. The count covers
 * only events that the user may view.
 */
const introduce: Script = function* (scene) {
  const { length } = eventsOf(scene);
  yield { event: "thinking", data: { text: "The events come first." } };
  yield* serverTool("list_events", {}, () => ({ summary: `${length} events` }));
  yield* say(
    `You have ${length} events. I am the local assistant and follow a script. Try these:\n\n` +
      "- **How did it go?**, recent **orders**, **top customers**, a **sales chart**, a **report** or **advice** on prices\n" +
      "- **Publish** an event, **enable refunds**, **create an event** or make one from a **flyer**\n" +
      "- **Open** an event, find a **venue**, **remember** something, **pay**, send an **email** or show **ad previews**\n" +
      "- Upload an **image** or a **video**, or tell me to **look**, **ask** or **fail**",
  );
};

/**
 * Earlier lists win. "Open the orders of Gala" fits both the page script for opening and the
 * reading script for orders; unless a changing script claims it, the page script answers.
 */
const SCRIPTS = [...changingScripts, ...pageScripts, ...readingScripts];

/** The stages that have one script of their own. */
const STAGES = new Map<string, Script>([
  ["feedback_agent", feedbackScript],
  ["brand_onboarding", onboardingScript],
]);

/**
 * A stage with its own script ignores the prompt. Attachments count only when no pattern matches,
 * so a picture sent with the words "upload this" goes by the words. The patterns must stay without
 * the g flag, because test would then remember its position between turns.
 */
export const scriptFor = ({ stage, prompt, attachments }: AgentTurnBody): Script =>
  STAGES.get(stage) ??
  SCRIPTS.find(([words]) => words.test(prompt))?.[1] ??
  (attachments?.length ? draftFromFlyer : introduce);
