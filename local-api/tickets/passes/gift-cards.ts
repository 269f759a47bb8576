/*
 * Keeps the gift cards that an event offers and the ones issued to people. A card is worth either
 * one of its money amounts or a quantity of tickets from a group, and a null amount marks the
 * second kind. Issuing checks the card and the chosen worth first, then makes a code, sends the
 * letter and stores a row for each recipient. Those issued rows also decide whether a card may
 * still be removed.
 */
import { randomBytes } from "node:crypto";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { emailTemplates } from "../../messaging/email-templates.ts";
import { filledFor } from "../../messaging/letters.ts";
import { sendMessage } from "../../outside/messages.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { addResource } from "../../resource.ts";
import { eventFor } from "../../rights.ts";
import { mainCurrencyOf, toMinor, toMoneyText } from "../../sales/figures.ts";
import type { Person } from "../../sales/records.ts";
import { table } from "../../table.ts";
import { countProblem } from "../checks.ts";
import { groupNameOf, monthsAfter, readPeople, seededPeople } from "./holders.ts";

interface GiftCardRow {
  id: string;
  eventId: string;
  /** Major units, unlike the item price. */
  amount: number[] | null;
  ticketGroupId: string | null;
  groupItemPrice: number;
  /**
   * Whole months as text, such as "12", turned into a number wherever it is checked or used.
   */
  duration: string;
  requiresShipping: boolean;
  enabled: boolean;
}

interface IssuedRow extends Person {
  id: string;
  eventId: string;
  giftCardId: string;
  code: string;
  amount: number | null;
  quantity: number | null;
  note: string;
  createdAt: string;
  expiresAt: string;
}

const BLANK = {
  amount: null,
  ticketGroupId: null,
  groupItemPrice: 0,
  duration: "",
  requiresShipping: false,
  enabled: true,
};

export const giftCards = table<GiftCardRow>(() => [
  { ...BLANK, id: "1", eventId: "101", amount: [25, 50, 100], duration: "12" },
  { ...BLANK, id: "2", eventId: "104", ticketGroupId: "300", groupItemPrice: 1400, duration: "6" },
]);

/**
 * Four cards of 25, 50, 25 and 50, both of which are amounts that card 1 offers, running for the
 * same 12 months. The place inside the code keeps the four codes different.
 */
export const issuedGiftCards = table<IssuedRow>(({ startedAt }) =>
  seededPeople(4, 70).map((holder, place) => ({
    ...holder,
    id: String(place + 1),
    eventId: "101",
    giftCardId: "1",
    code: `7C41E${place}B9D2`,
    amount: place % 2 ? 50 : 25,
    quantity: null,
    note: "",
    createdAt: startedAt.toISOString(),
    expiresAt: monthsAfter(startedAt, 12),
  })),
);

export function addGiftCardRoutes(api: Api): void {
  const { app, world } = api;
  // Looked up from the issued rows each time, so there is no flag to keep in step.
  const isUsed = ({ id }: GiftCardRow) => issuedGiftCards(world).all(({ giftCardId }) => giftCardId === id).length > 0;
  // The list and the writes have different paths, but must work on the same table with the same
  // right and type.
  const shared = { table: giftCards, may: "event.manage", type: "gift_card" } as const;

  addResource(api, {
    path: "event/:eventId/gift-cards/customers",
    table: issuedGiftCards,
    may: "event.manage",
    only: ["list"],
  });
  addResource(api, {
    ...shared,
    path: "event/:eventId/gift-cards",
    only: ["list"],
    show: (row) => ({ ...row, isUsed: isUsed(row) }),
    arrange: (rows) => rows,
  });
  addResource(api, {
    ...shared,
    path: "event/:eventId/gift-card",
    only: ["create", "change", "remove"],
    fields: BLANK,
    // Amounts are needed only when no ticket group is chosen. The length test is there because
    // every() is true for an empty list, which would otherwise pass.
    check: ({ eventId, amount, ticketGroupId, groupItemPrice, duration }) => ({
      amount: !ticketGroupId && !(amount?.length && amount.every((each) => each > 0)) && "Enter amounts above zero",
      ticketGroupId: !!ticketGroupId && !groupNameOf(world, eventId, ticketGroupId) && "Choose a ticket type",
      groupItemPrice: countProblem(groupItemPrice),
      duration: countProblem(Number(duration), 1),
    }),
    onRemove(row) {
      if (isUsed(row)) throw new Refusal(422, "Gift certificate has already been used", { code: "gift_card_used" });
    },
  });

  app.post("/api/event/:eventId/gift-card/issue", async (c) => {
    const event = eventFor(c, "event.manage");
    const sent = await readAttributes<Partial<IssuedRow> & { recipients?: unknown; emailTemplateId?: string }>(c);
    const { amount = null, quantity = null, note = "" } = sent;
    const card = giftCards(world).find(sent.giftCardId);
    const groupName = groupNameOf(world, event.id, card?.ticketGroupId);
    // An unknown card fails the first comparison, so the lines below can count on having one. A
    // card for tickets also needs its group to still exist in the event, while a money card has no
    // group to look for.
    if (card?.eventId !== event.id || !card.enabled || (card.ticketGroupId && !groupName))
      throw new Refusal(422, "This gift certificate can't be issued");
    // Card 1 accepts 25, 50 or 100 and refuses 30. A missing amount becomes 0, which is refused as
    // well unless the card lists it.
    refuseFields(
      card.amount
        ? { amount: !card.amount.includes(Number(amount)) && "Choose one of the certificate's amounts" }
        : { quantity: countProblem(quantity, 1) },
    );
    const template = emailTemplates(world).find(sent.emailTemplateId);
    const currency = mainCurrencyOf(event);
    // Card amounts are in major units, so they go through toMinor before being written as money. A
    // ticket card reads as the quantity, a × and the group's name.
    const worth = card.amount ? toMoneyText(toMinor(Number(amount), currency), currency) : `${quantity} × ${groupName}`;
    // Worked out once before anybody is served, so everyone in the same request gets the same
    // start and expiry.
    const dates = { createdAt: world.now().toISOString(), expiresAt: monthsAfter(world.now(), Number(card.duration)) };
    const issue = (holder: Person) => {
      // Five random bytes make ten hexadecimal digits, the same length as the seeded codes.
      const code = randomBytes(5).toString("hex").toUpperCase();
      const subject = template?.subject ?? `Your gift certificate for ${event.displayName}`;
      const letter = filledFor(world, event.id, holder, { subject, html: template?.body, text: worth });
      sendMessage(world, { to: holder.email, ...letter, code });
      return issuedGiftCards(world).create({
        ...holder,
        ...dates,
        eventId: event.id,
        giftCardId: card.id,
        code,
        amount,
        quantity,
        note,
      });
    };
    // readPeople checks the whole list before the first card is issued, so one bad recipient means
    // that nobody gets a letter or a row.
    return c.json(
      { meta: { count: oncePerRequestKey(c, world, () => readPeople(sent.recipients).map(issue)).length } },
      201,
    );
  });
}
