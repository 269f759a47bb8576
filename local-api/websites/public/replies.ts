/*
 * Receives the forms that visitors send from a website and decides what follows from them. A reply
 * is matched to its block in the snapshot, checked and stored, then passed on to the team by
 * message. An email address may also join a mailing list, either at once or after a confirmation
 * link is opened. That link carries a token issued here and spent by the sign-up page, and both
 * ways end in `subscribe`.
 */
import type { Context } from "hono";
import { questionsOf } from "../../../src/websites/page/form-questions.ts";
import { TRAP_FIELD } from "../../../src/websites/page/sections/forms.tsx";
import type { Api } from "../../api.ts";
import { oneTimeTokens } from "../../auth/one-time.ts";
import { subscribeAgain } from "../../messaging/audiences.ts";
import { mailingLists, type MailingListRow } from "../../messaging/mailing-lists.ts";
import { outsidePage, readForm } from "../../outside/frame.ts";
import { sendMessage } from "../../outside/messages.ts";
import { customerFor } from "../../sales/customers.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { liveLanguagesOf } from "../languages/languages.ts";
import { submissions, type SiteRow, type SiteSnapshot } from "../records.ts";
import { englishWords } from "./words.ts";

const CONFIRM_PATH = "/_outside/sign-up";
const CONFIRM_MINUTES = 24 * 60;
/**
 * Issuing and spending happen in separate requests. They meet because both name the same world and
 * the same "site sign-ups".
 */
const signUps = (world: World) =>
  oneTimeTokens<{ brandId: string; email: string }>(world, "site sign-ups", CONFIRM_MINUTES);

function subscribe(world: World, { brandId, email }: { brandId: string; email: string }): void {
  const customer = customerFor(world, { firstName: "", lastName: "", email });
  subscribeAgain(world, brandId, customer, ["email"]);
  // The set keeps a brand from being listed twice when somebody signs up again.
  customer.subscribedTo = [...new Set([...(customer.subscribedTo ?? []), brandId])];
}

/**
 * Spam is a filled trap field or more than two links in all answers together: two links pass,
 * three don't.
 */
const isSpam = (answers: Record<string, string | undefined>) =>
  !!answers[TRAP_FIELD] ||
  (
    Object.values(answers)
      .join(" ")
      .match(/https?:\/\//g) ?? []
  ).length > 2;

interface Visited {
  /** As it is now. Whom it writes to needs no publishing. */
  site: SiteRow;
  snapshot: SiteSnapshot;
  isPreview: boolean;
}

/** Takes what a visitor has sent with a form. In a preview the form can be tried, and nothing comes of it. */
export async function receiveReply(c: Context, world: World, { site, snapshot, isPreview }: Visited, blockId: string) {
  const block = snapshot.blocks.find(({ id }) => id === blockId);
  if (!block) return c.text(englishWords("sections.pageNotFound"), 404);
  // `at` comes from the visitor. "//elsewhere.example" and "/\elsewhere.example" start with a
  // slash too, but browsers read them as another host, so both become "/".
  const back = c.req.query("at") ?? "/";
  const path = back.startsWith("/") && !/^\/[/\\]/.test(back) ? back : "/";
  // "/de/visit" gives "de". Any other first part finds no language, and the answers are taken as
  // they are.
  const language = liveLanguagesOf(world, site.id).find(({ locale }) => locale === path.split("/")[1]);
  const words = language?.live?.[`block:${blockId}`] ?? {};

  const answers = await readForm(c);
  const questions = questionsOf(block.block_type, block.content);
  const fields = questions.flatMap(({ key, builtIn, label, type, choices }) => {
    // Empty answers and those of mere spaces are left out of the reply.
    const answer = answers[key]?.trim();
    if (!answer) return [];
    // The team reads the original of what was chosen in another language.
    const chosen = type === "select" && choices.find((choice) => words[choice.trim()]?.trim() === answer);
    return { label: builtIn ? englishWords(`canvas.form.${builtIn}`) : label, value: chosen || answer };
  });
  const missing = questions.find(({ key, required }) => required && !answers[key]?.trim());
  // The first email question with an answer counts, and an empty string means there is none.
  const email =
    questions.map(({ key, type }) => (type === "email" ? (answers[key]?.trim() ?? "") : "")).find(Boolean) ?? "";
  if (missing || (email && !/^\S+@\S+\.\S+$/.test(email))) return c.text(englishWords("sections.incomplete"), 422);

  const thanks = c.redirect(`${path}?sent=${blockId}#section-${blockId}`, 303);
  // A preview returns only after the checks, so errors can be tried out as well.
  if (isPreview) return thanks;

  const status = isSpam(answers) ? "spam" : "new";
  const own = { brandId: site.brandId, siteId: site.id };
  const of = {
    status,
    form_type: block.block_type,
    blockId,
    email,
    fields,
    created_at: toApiTime(world.now()),
  } as const;
  submissions(world).create({ ...own, ...of });
  // Spam is stored, but it sends no message and signs nobody up, and the sender sees the same
  // thanks.
  if (status === "new") {
    const { notify_email: to } = site.settings;
    const text = fields.map(({ label, value }) => `${label}: ${value}`).join("\n");
    if (typeof to === "string" && to)
      sendMessage(world, { to, replyTo: email || undefined, subject: `New reply on ${site.name}`, text });
    const slug = block.content.mailing_list ?? block.settings.mailing_list_slug;
    const list = mailingLists(world).all((each) => each.brandId === site.brandId && each.slug === slug)[0];
    // A newsletter block works without a list, whereas other forms sign people up only where one
    // is found.
    if (email && (list || block.block_type === "newsletter_signup")) signUp(world, site.brandId, email, list);
  }
  return thanks;
}

function signUp(world: World, brandId: string, email: string, list?: MailingListRow): void {
  // Without a list there is nothing to ask for confirmation, so the person joins directly.
  if (!list?.requires_double_optin) return subscribe(world, { brandId, email });
  const link = { label: "Confirm", path: `${CONFIRM_PATH}/${signUps(world).issue({ brandId, email })}` };
  sendMessage(world, { to: email, subject: `Confirm that you want ${list.name}`, link });
}

export function addSignUpPage({ app, world }: Api): void {
  app.get(`${CONFIRM_PATH}/:token`, (c) => {
    // A token that yields nobody gets the page about the expired link, with status 404.
    const person = signUps(world).spend(c.req.param("token"));
    if (person) subscribe(world, person);
    return c.html(outsidePage(person ? "You're on the list" : "This link has expired", ""), person ? 200 : 404);
  });
}
