// How the emails look that the workspace sends for an event. Their words differ by language, their colours don't.
import { html } from "hono/html";
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { sendMessage, type Message } from "../outside/messages.ts";
import { eventFor } from "../rights.ts";
import { table } from "../table.ts";
import type { EventRow, World } from "../world.ts";

/**
 * Only the names matter here: the PUT route picks and compares the fields listed, so a new word
 * must be added to this object to be saved.
 */
const words = { greeting: "", sign_off: "", footer: "" };
/**
 * Serves both as the look of a new row and as the list of fields to save. Rows are handed this
 * very object, so replace a row's look, as the PUT route does, and don't write into it.
 */
const looks = { logo_url: "", accent_colour: "#2b50d6", background_colour: "#f6f5f2", sender_name: "" };
type Look = typeof words & typeof looks;

interface LookRow {
  id: string;
  look: typeof looks;
  /** As the team has last written them, in this language. */
  words?: typeof words;
  /**
   * Moves only when words are changed, not with a colour. Emails are written in this language.
   */
  language: string;
  version: number;
}

const rows = table<LookRow>();

/**
 * The greeting and the sign-off used until the team writes its own. A language not listed here
 * gets the English pair.
 */
const GREETINGS: Record<string, [string, string]> = {
  en: ["Hello,", "Thank you"],
  de: ["Hallo,", "Vielen Dank"],
  es: ["Hola:", "Gracias"],
  fr: ["Bonjour,", "Merci"],
};

function rowOf(world: World, event: EventRow): LookRow {
  // The first look at an event adds its row, so a mere read already answers with version 1.
  return rows(world).find(event.id) ?? rows(world).add({ id: event.id, look: looks, language: "en", version: 1 });
}

/** The language in which the event's team has last written words of its own. Its emails have those. */
const languageOf = (world: World, event: EventRow): string => rowOf(world, event).language;

function lookIn(world: World, event: EventRow, language: string): Look {
  const { look, words: written } = rowOf(world, event);
  const [greeting, sign_off] = GREETINGS[language] ?? GREETINGS.en!;
  // Until the team enters another name, it is the brand's, also when the event gets another brand.
  const sender_name = look.sender_name || (world.brands.find(event.ownerId)?.displayName ?? event.displayName);
  // Written words replace all three at once, whatever language is asked for: after a German
  // "Hallo," was saved, asking for "en" shows "Hallo," too.
  return { ...look, sender_name, ...(written ?? { greeting, sign_off, footer: "" }) };
}

/** The same email for mail programs that show HTML, and for those that don't. */
function dress(look: Look, body: string, language = "en") {
  const { logo_url, accent_colour, background_colour, sender_name, footer } = look;
  // The html tag escapes what is put into it, so characters such as "<" in the text show as typed
  // and only the line break is markup.
  const lines = body.split("\n").map((line) => html`${line}<br />`);
  const page = html`<!doctype html>
    <html lang="${language}">
      <body style="margin:0;padding:24px;background:${background_colour};font:16px/24px sans-serif;color:#1d2026">
        <div style="max-width:560px;margin:auto;padding:24px;background:#fff;border-top:4px solid ${accent_colour}">
          ${logo_url && html`<img src="${logo_url}" alt="${sender_name}" style="max-height:48px;max-width:200px" />`}
          <p>${lines}</p>
          <p style="color:${accent_colour};font-weight:bold">${sender_name}</p>
          ${footer && html`<p style="font-size:13px;color:#555a65">${footer}</p>`}
        </div>
      </body>
    </html>`;
  return { html: String(page), text: [body, sender_name, footer].filter(Boolean).join("\n\n") };
}

/** A letter that the event writes by itself: it begins and ends as its emails do. */
export function letterOf(world: World, event: EventRow, text: string): string {
  // Takes the language of the stored words, so that greeting and sign-off match what
  // sendEventEmail uses.
  const { greeting, sign_off } = lookIn(world, event, languageOf(world, event));
  return [greeting, text, sign_off].filter(Boolean).join("\n\n");
}

/** Sends a plain text to somebody, in the event's look. */
export function sendEventEmail(world: World, eventId: string, message: Omit<Message, "id" | "at">): void {
  // The event must exist, as its row is looked up by its id next.
  const event = world.events.find(eventId)!;
  const language = languageOf(world, event);
  const look = lookIn(world, event, language);
  const from = message.from ?? look.sender_name;
  // The text goes out as given, without a greeting; a caller who wants one passes it through
  // letterOf first. The plain text stays in the message beside the styled version.
  sendMessage(world, { ...message, from, styled: dress(look, message.text ?? "", language).html });
}

export function addEmailLookRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/email-look";

  function preview(event: EventRow, look: Look, language: string) {
    const body = [look.greeting, "Load-in starts at 8:00. The yard takes one lorry at a time.", look.sign_off]
      .filter(Boolean)
      .join("\n\n");
    return { subject: event.displayName, ...dress(look, body, language) };
  }
  function show(event: EventRow, language: string) {
    const look = lookIn(world, event, language);
    return {
      data: { ...look, language, preview: preview(event, look, language), version: rowOf(world, event).version },
    };
  }
  // Gets the merged look, so saved values are checked along with those sent. Colours need six hex
  // digits, as "#112233" does and "#abc" doesn't. A logo may be left empty.
  const check = ({ accent_colour, background_colour, sender_name, logo_url }: Look) =>
    refuseFields({
      accent_colour: !/^#[\da-f]{6}$/i.test(accent_colour) && "Choose a colour",
      background_colour: !/^#[\da-f]{6}$/i.test(background_colour) && "Choose a colour",
      sender_name: !sender_name.trim() && "Required",
      logo_url: !!logo_url && !/^(https?:\/)?\//.test(logo_url) && "Must be a web address",
    });

  app.get(path, (c) => c.json(show(eventFor(c, "event.workspace"), c.req.query("language") ?? "en")));

  app.post(`${path}/preview`, async (c) => {
    const event = eventFor(c, "event.workspace");
    const { language = "en", ...sent } = await readAttributes<Partial<Look> & { language?: string }>(c);
    // What was sent is laid over the saved look for this answer only; nothing of it is stored.
    const look = { ...lookIn(world, event, language), ...sent };
    check(look);
    return c.json({ data: preview(event, look, language) });
  });

  app.put(path, async (c) => {
    const event = eventFor(c, "event.edit");
    const sent = await readAttributes<Partial<Look> & { language?: string; expected_version?: number }>(c);
    const { language = "en" } = sent;
    const row = rowOf(world, event);
    if (sent.expected_version !== undefined && sent.expected_version !== row.version)
      throw new Refusal(409, "Somebody else has changed this", {
        ...show(event, language),
        beside: { error: "version_conflict" },
      });
    // Taken before the row changes, because the name and the words are compared with it below to
    // see what was really edited.
    const before = lookIn(world, event, language);
    const look = { ...before, ...sent };
    check(look);
    // Copies only the listed names, which keeps `language` and `expected_version` out of what is
    // stored.
    const pick = <Values extends object>(names: Values, from: Look = look) =>
      Object.fromEntries(Object.keys(names).map((name) => [name, from[name as keyof Look]])) as Values;
    // A name equal to the one shown keeps the stored value, which may be empty. If the brand's
    // name comes back with a new colour, the event therefore still follows its brand.
    const { sender_name } = look.sender_name === before.sender_name ? row.look : look;
    row.look = { ...pick(looks), sender_name };
    // Whoever changes a colour hasn't written anything in this language.
    if (JSON.stringify(pick(words)) !== JSON.stringify(pick(words, before)))
      Object.assign(row, { words: pick(words), language });
    // Rises with each accepted request, even one that changes nothing, so an expected_version read
    // before it no longer matches.
    row.version += 1;
    return c.json(show(event, language));
  });
}
