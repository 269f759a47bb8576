/*
 * Keeps an event's questions and answers in two tables, sections that belong to an event and
 * questions that belong to a section, and serves them over HTTP and to the checkout. A question
 * holds no event id, so the right to change it is checked by way of its section. Lists are sorted
 * by sortOrder, and a new row goes after the last one in its list. Routes that write check the
 * caller's rights before they change a row.
 */
import type { Context } from "hono";
import { html } from "hono/html";
import { readAttributes, Refusal, refuseFields, toResource } from "../answers.ts";
import type { Api } from "../api.ts";
import { joinCheckout } from "../outside/checkout.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, userFor } from "../rights.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";
import { questionsIn, textOf } from "./faq-documents.ts";

interface Entry {
  id: string;
  title: string;
  isPublic: boolean;
  sortOrder: number;
}
type SectionRow = Entry & { eventId: string };
type QuestionRow = Entry & { sectionId: string; content: string };
/**
 * Serves for a section and a question alike. The fields are optional because a PATCH may name just
 * what changes.
 */
type Sent = Partial<QuestionRow> & { questions?: Sent[] };

/**
 * This is 15,728,640 bytes. A file of exactly this size still passes, as the check refuses only
 * what is larger.
 */
const MOST_BYTES = 15 * 1024 ** 2;

const SEED = {
  "Getting there": [
    ["Where is the nearest station?", "Five minutes away on foot. The last train leaves at 00:40."],
    ["Can I park at the venue?", "Only with a Blue Badge. Write to us and we'll keep a space."],
  ],
  "On the night": [
    ["When do the doors open?", "An hour before the first act. Last entry is at 23:00."],
    ["Is there a cloakroom?", "Yes, for £2 an item. We only take cards."],
    ["Can I leave and come back?", "Yes, as long as your ticket is scanned on the way out."],
  ],
};

/**
 * Ids follow the order of SEED's keys, so "On the night" is "2". The questions derive their
 * sectionId from the same order.
 */
const faqSections = table<SectionRow>(() =>
  Object.keys(SEED).map((title, at) => ({ id: `${at + 1}`, eventId: "101", title, isPublic: true, sortOrder: at + 1 })),
);
/**
 * An id is the section's number followed by the question's index: the second question of the first
 * section is "11".
 */
export const faqQuestions = table<QuestionRow>(() =>
  Object.values(SEED).flatMap((pairs, section) =>
    pairs.map(([title = "", content = ""], at) => {
      return {
        id: `${section + 1}${at}`,
        sectionId: `${section + 1}`,
        title,
        content,
        isPublic: true,
        sortOrder: at + 1,
      };
    }),
  ),
);

const byPlace = (a: Entry, b: Entry) => a.sortOrder - b.sortOrder;
/**
 * Needs rows that are already sorted, since it reads just the last one: places 1, 2 and 5 give 6,
 * and an empty list gives 1.
 */
const nextPlace = (rows: Entry[]) => (rows.at(-1)?.sortOrder ?? 0) + 1;
const sectionsOf = (world: World, id: string) =>
  faqSections(world)
    .all(({ eventId }) => eventId === id)
    .sort(byPlace);
const questionsOf = (world: World, id: string) =>
  faqQuestions(world)
    .all(({ sectionId }) => sectionId === id)
    .sort(byPlace);

/**
 * Takes only these fields from what was sent, so an id or a sortOrder in it has no effect.
 */
function addQuestion(world: World, sectionId: string, { title = "", content = "", isPublic = true }: Sent) {
  const sortOrder = nextPlace(questionsOf(world, sectionId));
  return faqQuestions(world).create({ sectionId, title, content, isPublic, sortOrder });
}

/**
 * The section is created first because its questions need its id. They are added in turn, which
 * gives them places 1, 2, 3 in the order of the array.
 */
export function addFaqSection(world: World, eventId: string, { title = "", isPublic = true, questions = [] }: Sent) {
  const section = faqSections(world).create({
    eventId,
    title,
    isPublic,
    sortOrder: nextPlace(sectionsOf(world, eventId)),
  });
  for (const question of questions) addQuestion(world, section.id, question);
  return section;
}

/**
 * Copies go after the sections that the target has and are numbered anew: places 2 and 5 become 1
 * and 2 in an event without sections. The spread carries the old id along, but addFaqSection
 * doesn't read it.
 */
export function copyFaqs(world: World, fromEventId: string, toEventId: string): void {
  for (const section of sectionsOf(world, fromEventId))
    addFaqSection(world, toEventId, { ...section, questions: questionsOf(world, section.id) });
}

/**
 * Text made up of spaces counts as missing, and refuseFields gets "Required" under that field's
 * name.
 */
function requireTexts(sent: Sent, ...names: ("title" | "content")[]): void {
  refuseFields(Object.fromEntries(names.map((name) => [name, !sent[name]?.trim() && "Required"])));
}

/**
 * A body that isn't JSON is read as an empty object, and a missing id becomes the text
 * "undefined".
 */
const parentIdOf = async (c: Context, type: string): Promise<string> =>
  String((await c.req.json().catch(() => ({}))).data?.relationships?.[type]?.data?.id);

export function addFaqRoutes({ app, world }: Api): void {
  const show = (section: SectionRow) => {
    const whole = { ...section, questions: questionsOf(world, section.id) };
    return toResource("faq", whole);
  };
  const listOf = (eventId: string) => ({ data: sectionsOf(world, eventId).map(show) });

  // The right to manage is checked last because the event to check it against is known only from
  // the section.
  function sectionFor(c: Context, id: string | undefined): SectionRow {
    userFor(c, "signedIn");
    const section = faqSections(world).find(id);
    if (!section) throw new Refusal(404, "This doesn't exist any more");
    userFor(c, "event.manage", section.eventId);
    return section;
  }
  // For an unknown question sectionFor gets undefined, finds no section and throws, which is what
  // the `!` below relies on.
  function questionFor(c: Context): QuestionRow {
    const question = faqQuestions(world).find(c.req.param("id"));
    sectionFor(c, question?.sectionId);
    return question!;
  }

  app.get("/api/events/:id/relationships/faqs", (c) => c.json(listOf(eventFor(c, "event.view").id)));

  app.patch("/api/events/:id/relationships/faqs", async (c) => {
    const event = eventFor(c, "event.manage");
    const { faqs = [] } = await readAttributes<{ faqs?: (Entry & { questions: Entry[] })[] }>(c);
    // Ids from other events are passed over: a section must be in this set, and so must the
    // section that a question is in now. Question "11" sent under section "2" moves there.
    const own = new Set(sectionsOf(world, event.id).map(({ id }) => id));
    for (const section of faqs.filter(({ id }) => own.has(id))) {
      faqSections(world).change(section.id, { sortOrder: section.sortOrder });
      for (const { id, sortOrder } of section.questions)
        if (own.has(faqQuestions(world).find(id)?.sectionId ?? ""))
          faqQuestions(world).change(id, { sectionId: section.id, sortOrder });
    }
    return c.json(listOf(event.id));
  });

  app.post("/api/events/:id/relationships/faqs/extract", async (c) => {
    eventFor(c, "event.manage");
    const { file } = await c.req.parseBody();
    if (file instanceof File && file.size > MOST_BYTES) throw new Refusal(413, "This file is too large");
    // A missing file and one that fails to read both end as undefined and share one refusal. A
    // file that has no text isn't refused and gives an empty list.
    const text = file instanceof File ? await textOf(file).catch(() => undefined) : undefined;
    if (text === undefined) throw new Refusal(422, "This file can't be read");
    return c.json({ data: { questions: questionsIn(text) } });
  });

  app.post("/api/faq/question", async (c) => {
    const section = sectionFor(c, await parentIdOf(c, "faq"));
    const sent = await readAttributes<Sent>(c);
    requireTexts(sent, "title", "content");
    // Rights and texts are checked on each request; only the creation runs under the request key.
    return c.json(
      {
        data: toResource(
          "question",
          oncePerRequestKey(c, world, () => addQuestion(world, section.id, sent)),
        ),
      },
      201,
    );
  });

  app.patch("/api/faq/question/:id", async (c) => {
    const question = questionFor(c);
    // Fields left out keep their stored values, so a PATCH of isPublic alone passes the check for
    // texts. Id and sectionId aren't picked, so they can't be changed here.
    const { title, content, isPublic, sortOrder } = { ...question, ...(await readAttributes<Sent>(c)) };
    requireTexts({ title, content }, "title", "content");
    return c.json({ data: toResource("question", Object.assign(question, { title, content, isPublic, sortOrder })) });
  });

  app.delete("/api/faq/question/:id", (c) => {
    faqQuestions(world).remove(questionFor(c).id);
    return c.body(null, 204);
  });

  app.post("/api/faq", async (c) => {
    const eventId = await parentIdOf(c, "event");
    userFor(c, "event.manage", eventId);
    const sent = await readAttributes<Sent>(c);
    requireTexts(sent, "title");
    return c.json({ data: show(oncePerRequestKey(c, world, () => addFaqSection(world, eventId, sent))) }, 201);
  });

  app.patch("/api/faq/:id", async (c) => {
    const section = sectionFor(c, c.req.param("id"));
    // A sortOrder that is sent isn't picked up here; sections are put in order by the event's own
    // route.
    const { title, isPublic } = { ...section, ...(await readAttributes<Sent>(c)) };
    requireTexts({ title }, "title");
    return c.json({ data: show(Object.assign(section, { title, isPublic })) });
  });

  app.delete("/api/faq/:id", (c) => {
    const section = sectionFor(c, c.req.param("id"));
    // A question left behind would be out of reach, since questionFor answers 404 without its
    // section.
    for (const { id } of questionsOf(world, section.id)) faqQuestions(world).remove(id);
    faqSections(world).remove(section.id);
    return c.body(null, 204);
  });

  // Buyers see public questions of public sections. A section with none of these is left out,
  // heading included.
  joinCheckout(world, {
    show: ({ event }) =>
      html`${sectionsOf(world, event.id).map((section) => {
        const shown = questionsOf(world, section.id).filter(({ isPublic }) => isPublic && section.isPublic);
        const answers = shown.map(({ title, content }) => html`<p><b>${title}</b><br />${content}</p>`);
        return (
          shown.length > 0 &&
          html`<details>
            <summary>${section.title}</summary>
            ${answers}
          </details>`
        );
      })}`,
  });
}
