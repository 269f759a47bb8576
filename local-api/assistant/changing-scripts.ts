// Answers that change something, each once the user has approved it.
import { Refusal } from "../answers.ts";
import { refuseWhileHeld } from "../banking/account.ts";
import {
  bankHintOf,
  beneficiaries,
  beneficiaryName,
  checkAccount,
  toAccount,
  type BeneficiaryRow,
} from "../banking/beneficiaries.ts";
import { checkFunds } from "../banking/ledger.ts";
import { parseAmount, toMoney } from "../banking/money.ts";
import { paymentSettingsOf } from "../banking/payment-settings.ts";
import { dayOf } from "../banking/paying/transfers.ts";
import type { PaymentOrder, PaymentRow } from "../banking/payment-record.ts";
import { checkPayment, payments, sendPayment } from "../banking/payments.ts";
import { notifyWebhooks } from "../brands/webhook-deliveries.ts";
import { DAY } from "../clock.ts";
import { checkPublishable } from "../events/event-status.ts";
import { createEvent } from "../events/events.ts";
import { sendMessage } from "../outside/messages.ts";
import { toMoneyText } from "../sales/figures.ts";
import { table } from "../table.ts";
import { roleOn } from "../teams.ts";
import { ticketTypes } from "../tickets/inventory.ts";
import { dayText, toApiDay } from "../times.ts";
import type { BrandRow, EventRow, World } from "../world.ts";
import { sumIn } from "../written-amounts.ts";
import {
  askFor,
  clientTool,
  reasonWith,
  say,
  serverTool,
  type Repertoire,
  type Scene,
  type Steps,
} from "./assistant-scripts.ts";
import { aboutBrand, aboutEvent, isOver, linkTo } from "./subjects.ts";

/** What the assistant has learnt of a brand, one row a topic. */
export const memories = table<{ id: string; brandId: string; topic: string; content: string; version: number }>();

/**
 * The id joins brand and topic, so a topic has one version count within its brand: 1 when no row
 * is found under that id, otherwise one more than the row found.
 */
export function rememberMemory({ world }: Scene, brandId: string, topic: string, content: string) {
  return serverTool("remember_memory", { scope: "brand", topic, content }, () => {
    const id = `${brandId}/${topic}`;
    const { version } = memories(world).add({
      id,
      brandId,
      topic,
      content,
      version: (memories(world).find(id)?.version ?? 0) + 1,
    });
    return { brand_id: Number(brandId), scope: "brand", topic, content, version };
  });
}

/**
 * Ends early for a published event, so that no approval is asked for nothing. Otherwise the
 * closing sentence depends on whether the tool gave a result.
 */
function* publish(scene: Scene, event: EventRow): Steps {
  const { world, user } = scene;
  if (event.status === "published") return yield* say(`${linkTo(event)} is published already.`);
  function work() {
    // This check sits inside work, so it judges the event as it is when the change is made, not as
    // it was when the question was put. It must come before the change, which the webhooks then
    // report.
    checkPublishable(event, user);
    notifyWebhooks(world, world.events.change(event.id, { status: "published", scheduledAt: "" }), "event_published");
    return { summary: `${event.displayName} is published` };
  }
  // Each extra reason is either false or a sentence: an event with ticket types gives false for
  // nothing_to_sell.
  const approval = reasonWith("Its page goes online, and what is on sale can be bought.", {
    nothing_to_sell:
      !ticketTypes(world).with("eventId", event.id).length &&
      "This event has no tickets or tables yet, so there will be nothing to buy.",
    event_over: isOver(scene, event) && "This event is over.",
  });
  const isDone = yield* serverTool("publish_event", { event_id: Number(event.id) }, work, { approval });
  yield* say(isDone ? `${linkTo(event)} is now published.` : "I have published nothing.");
}

function* switchRefunds({ world, turn }: Scene, event: EventRow): Steps {
  // Only the whole words “disable” and “off” mean off: “turn off refunds” gives false, “enable
  // refunds” gives true.
  const enabled = !/\b(disable|off)\b/i.test(turn.prompt);
  const summary = `Refunds are ${enabled ? "on" : "off"}`;
  function work() {
    // The version goes up together with the flag, counted from the row that the script was given.
    world.events.change(event.id, { flagRefunds: enabled, version: event.version + 1 });
    return { summary };
  }
  const approval = `This changes whether orders of ${event.displayName} can be refunded.`;
  const isDone = yield* serverTool("update_event_dashboard_refunds", { event_id: Number(event.id), enabled }, work, {
    approval,
  });
  yield* say(isDone ? `${summary} for ${linkTo(event, "settings")}.` : "I have changed nothing.");
}

/**
 * Shared by the flyer script and the “create an event” script. An empty name ends it before any
 * approval is asked.
 */
function* draftEvent({ world, user }: Scene, brand: BrandRow, name: string, image?: string): Steps {
  if (!name) return yield* say("I have created nothing. Tell me when you have a name.");
  // Without an image the imageURLs key is left out altogether, rather than set to undefined.
  const input = { owner: brand.id, displayName: name, flagDraft: true, ...(image && { imageURLs: { en: image } }) };
  // The new event's id travels in the result, because the navigation and the link below need it
  // and it doesn't exist before work has run.
  const work = () => ({ summary: name, event_id: createEvent(world, user, input).id });
  const made = yield* serverTool("create_event", { brand_id: Number(brand.id), name }, work, {
    approval: `This adds a draft to ${brand.displayName}.`,
  });
  if (!made) return yield* say("I have created nothing.");
  yield* clientTool("desktop_navigate", { path: `/event/${made.event_id}/details` });
  yield* say(
    `${linkTo(world.events.find(made.event_id)!, "details")} is saved as a draft. Add its dates and tickets next.`,
  );
}

export const draftFromFlyer = aboutBrand("brand.createEvents", function* (scene, brand) {
  // A prompt with attachments skips the client tool, so flyer stays undefined and the draft gets
  // no image. A tool call that fails ends the script before the name is asked for.
  const flyer = scene.turn.attachments?.length ? undefined : yield* clientTool("read_event_flyer");
  if (flyer && !flyer.ok) return yield* say(`I have no flyer: ${flyer.error}`);
  const name = yield* askFor("What is the event called?", "I follow a script here, so I can't read the flyer's words.");
  yield* draftEvent(scene, brand, name, flyer?.data?.image_url?.toString());
});

/** What went, or will go, to the same recipient: the same amount, from four weeks ago on. */
function alikeOf(world: World, { beneficiaryId, amount, currency }: PaymentOrder): PaymentRow[] {
  // Days are compared as text and the bound itself counts: on 29 March a payment of 1 March is
  // still found. Scheduled payments count as well, but failed and cancelled ones don't.
  const since = toApiDay(+world.now() - 28 * DAY);
  return payments(world).all(
    (sent) =>
      sent.beneficiaryId === beneficiaryId &&
      sent.amount === amount &&
      sent.currency === currency &&
      !/^(FAILED|CANCELLED)$/.test(sent.status) &&
      dayOf(sent) >= since,
  );
}

function alreadySent(sent: PaymentRow): string {
  const what = `them ${toMoneyText(sent.amount, sent.currency)} for “${sent.reference}” on ${dayText(dayOf(sent))}`;
  // A scheduled payment hasn't left yet, hence the future tense.
  return sent.status === "SCHEDULED" ? `You will send ${what}.` : `You sent ${what}.`;
}

/**
 * Settles the recipient first, then the amount, then the reference, and leaves without paying as
 * soon as one of the first two can't be settled. Only then is approval asked, and work repeats
 * against the current state whatever may have changed while the user was deciding.
 */
function* pay(scene: Scene, { id: brandId, currency }: BrandRow): Steps {
  const { world, user } = scene;
  const { prompt } = scene.turn;
  // Capital rows are left out, so they can be neither named nor paid from here.
  const known = beneficiaries(world).all((row) => row.brandId === brandId && !row.isCapital);
  if (!known.length || !roleOn(world, user.id, "brand", brandId))
    return yield* say("There is nobody whom you can pay yet.");
  // Takes the text first and the row second, so that one test serves both the prompt and the
  // user's later reply.
  const isNamedIn = (text: string) => (row: BeneficiaryRow) =>
    text.toLowerCase().includes(beneficiaryName(row).toLowerCase());
  // A prompt that holds a known name is searched whole. Otherwise the words after “to” are taken,
  // so that the refusal can quote them: “Pay 50 to Nora Sound.” gives “Nora Sound”. With neither,
  // the user is asked.
  const asked = known.some(isNamedIn(prompt)) ? prompt : /\bto (.+?)[.!?]?$/i.exec(prompt)?.[1];
  const wanted = asked ?? (yield* askFor("Who is to be paid?"));
  // A second match stops the payment instead of letting the first one win. With recipients “Light”
  // and “Light Crew”, the text “Light Crew” holds both names and is refused.
  const [recipient, namesake] = known.filter(isNamedIn(wanted));
  if (!recipient)
    return yield* say(wanted ? `I have paid nothing: “${wanted}” is none of your recipients.` : "I have paid nothing.");
  if (namesake) return yield* say(`I have paid nothing: “${wanted}” names several of your recipients.`);

  const name = beneficiaryName(recipient);
  // An invoice number is cut out first, so that the digits of “invoice 1042” aren't taken for the
  // sum.
  const amountIn = (text: string) =>
    parseAmount(sumIn(text.replaceAll(/\binvoice[\s_]+\S+/gi, ""), currency), currency);
  // The recipient's name is removed before the sum is looked for, since a name such as “Studio 54”
  // has digits of its own. The question follows only on null or undefined: an amount of 0 goes
  // straight to the refusal below.
  const amount =
    amountIn(prompt.toLowerCase().replace(name.toLowerCase(), "")) ??
    amountIn(yield* askFor(`How much do you want to pay ${name}, in ${currency}?`));
  if (!amount) return yield* say("I have paid nothing. Tell me how much it is.");
  const summary = { payee_name: name, ...toMoney({ amount, currency }) };
  // The words after “for” become the reference, without the closing mark and cut to 35 characters:
  // “Pay Nora 50 for stage lights.” gives “stage lights”.
  const reference = /\bfor (.+?)[.!?]?$/i.exec(prompt)?.[1]?.slice(0, 35) ?? "Payment";
  const order = {
    brandId,
    beneficiaryId: recipient.id,
    amount,
    currency,
    reference,
    createdBy: user.id,
  };
  // Taken before the approval, so that work checks the account which the user was asked about, not
  // one read afresh.
  const account = toAccount(recipient);
  // A snapshot of the like payments that the user can be told about. Work compares against it, so
  // it must be taken before the question.
  const earlier = alikeOf(world, order);
  function work() {
    refuseWhileHeld(world, brandId);
    checkAccount(world, { ...order, account });
    // A like payment outside the snapshot was made while the question was open, so the user's
    // approval didn't take it into account. The test compares row objects by identity, not by
    // their values.
    if (alikeOf(world, order).some((sent) => !earlier.includes(sent)))
      throw new Refusal(409, "They have been sent the same amount meanwhile");
    // Where a brand requires approval by a second person, the payment is refused here even though
    // the user has agreed.
    if (paymentSettingsOf(world, brandId).approval.required)
      throw new Refusal(409, "A second person needs to send payments");
    // The funds are held against the cost that checkPayment returns, not against the bare amount.
    // Sending comes last, so a refusal thrown by an earlier step leaves nothing sent.
    checkFunds(world, brandId, [checkPayment(world, order).cost]);
    return { summary: "Paid", transfer_id: sendPayment(world, order).id };
  }
  // Undefined when there was no like payment, and then already_sent carries no sentence.
  const last = earlier.at(-1);
  const approval = reasonWith(`This moves money from your account to the one ending in ${bankHintOf(recipient)}.`, {
    already_sent: last && alreadySent(last),
  });
  const conditions = { approval, bankCheck: { ...scene, brandId, summary } };
  yield* say(
    (yield* serverTool("create_transfer", { brand_id: Number(brandId), ...summary, reference }, work, conditions))
      ? "The payment is on its way."
      : "I have paid nothing.",
  );
}

function* sendTestEmail({ world, user }: Scene): Steps {
  // The recipient is the user's own address from their record, so no address in the prompt can
  // redirect the email.
  const input = { to: user.email, subject: "Doors open at seven" };
  function work() {
    sendMessage(world, { ...input, text: "We look forward to seeing you." });
    return { summary: "Sent" };
  }
  const isSent = yield* serverTool("send_email", input, work, { approval: "This sends you a test email." });
  yield* say(isSent ? "The email is on its way." : "I have sent nothing.");
}

export const changingScripts: Repertoire = [
  [
    /^remember\b/i,
    aboutBrand("brand.manage", function* (scene, { id }) {
      // “Remember that opening hours: we open at seven” gives the topic “opening hours” and the
      // content “we open at seven”. Without a colon the topic falls back to “notes” and all the
      // words are content, including further lines.
      const [, topic = "notes", content = ""] =
        /^remember(?: that)?\s*(?:([\w ]{1,40}):)?\s*(.*)/is.exec(scene.turn.prompt) ?? [];
      yield* rememberMemory(scene, id, topic, content);
      yield* say("I will remember that.");
    }),
  ],
  [/(?<!ready to )\bpublish\b/i, aboutEvent("event.edit", publish, "ask")],
  [/\b(enable|disable|turn on|turn off) refunds\b/i, aboutEvent("event.manage", switchRefunds, "ask")],
  [/\bflyer\b/i, draftFromFlyer],
  [
    /\b(create|make) an event\b/i,
    aboutBrand("brand.createEvents", function* (scene, brand) {
      // A full stop at the end isn't part of the name: “called Summer Night.” gives “Summer
      // Night”. The question is asked only when the prompt has no “called”.
      const named = /\bcalled (.+?)\.?$/i.exec(scene.turn.prompt)?.[1];
      yield* draftEvent(scene, brand, named ?? (yield* askFor("What is the event called?")));
    }),
  ],
  [/\bemail\b/i, sendTestEmail],
  [/\bpay\b/i, aboutBrand("brand.banking", pay)],
];
