/*
 * Registers the routes by which an event's team drafts, sends, countersigns, revises, voids and
 * amends contracts. Reading and editing run through addCollection, whose check locks a contract
 * once it is no longer a draft; from then on the actions move it along. An action looks at the
 * status before its side effects, such as stopping links or sending emails, and returns the
 * changed fields. Countersigning and voiding reach beyond the contract: keepTerms carries the
 * signed fee, deposit and guarantee over to the booking and its offer.
 */
import { isDeepStrictEqual } from "node:util";
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { sendMessage } from "../outside/messages.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import type { Asked } from "../resource.ts";
import { eventFor, may, userFor } from "../rights.ts";
import { mainCurrencyOf } from "../sales/figures.ts";
import { toApiTime } from "../times.ts";
import { showRecord } from "../workspace/changes.ts";
import { changeOffer, isAgreed, offerTo } from "../venue-operations/offers.ts";
import { isOfferSettled } from "../venue-operations/settlements/settlements.ts";
import { addCollection, amend, enter } from "../workspace/collection.ts";
import type { UserRow } from "../world.ts";
import { artists } from "./artists.ts";
import { depositIn, differencesFrom, feeIn, partiesAt, SOURCES, type Party, type Source } from "./contract-parties.ts";
import { templatesAt } from "./contract-templates.ts";
import {
  CONTRACT,
  contracts,
  documentOf,
  draftAgain,
  draftFields,
  draftFor,
  emailLink,
  hasContract,
  htmlOf,
  isSignedByBoth,
  remindedNow,
  sendContract,
  signedCopyOf,
  step,
  stopLinksOf,
  whyOff,
  type ContractRow,
} from "./contracts.ts";
import { isPaid } from "./payables.ts";

const READERS = "event.finances";

export function addContractRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/contracts";

  app.get(`${path}/context`, (c) => {
    const event = eventFor(c, "event.workspace");
    const user = userFor(c, "signedIn");
    // Banking belongs to the brand, so that right is asked for the event's owner and the other two
    // for the event itself.
    const viewer = {
      can_read: may(world, user, READERS, event.id),
      can_edit: may(world, user, "event.edit", event.id),
      can_use_vault: may(world, user, "brand.banking", event.ownerId),
    };
    const hasBank = !!world.brands.find(event.ownerId)?.isBankingEnabled;
    return c.json({ data: { viewer, vault_available: hasBank, currency: mainCurrencyOf(event) } });
  });

  app.get(`${path}/sources`, (c) => {
    const event = eventFor(c, "event.edit");
    const templates = templatesAt(world, event.id);
    // Setting own_words to undefined drops it from the JSON. A party is compared only with
    // templates of its own kind, and each difference carries its template_id, as no template is
    // chosen yet.
    const show = (party: Party) => ({
      ...party,
      own_words: undefined,
      has_contract: hasContract(world, party),
      differences: templates
        .filter(({ kind }) => kind === party.kind)
        .flatMap(({ id, clauses }) =>
          differencesFrom(world, event.id, party, clauses).map((one) => ({ template_id: id, ...one })),
        ),
    });
    const parties = partiesAt(world, event.id);
    const sources = Object.fromEntries(SOURCES.map((source) => [`${source}s`, parties[source].map(show)]));
    return c.json({ data: { ...sources, templates: templates.map(({ id, name, kind }) => ({ id, name, kind })) } });
  });

  const { addAction, rowFor } = addCollection<ContractRow>(api, {
    path: "contracts",
    kind: CONTRACT,
    section: "contracts",
    table: contracts,
    readers: READERS,
    only: ["list", "read", "create", "change"],
    fields: draftFields,
    refersTo: {
      talent_booking: ["talent_booking_id"],
      sales_vendor: ["sales_vendor_id"],
      organisation: ["organisation_id"],
    },
    arrange: (rows) => rows.toReversed(),
    also: (_, row) => ({ document: documentOf(world, row), document_html: htmlOf(world, row) }),
    // Without a before the row is new, and the text of its clauses isn't checked. An empty address
    // passes, as a draft can wait for one until emailLink asks for it; "anna" without an @
    // doesn't.
    check(row, { before }) {
      if (before && before.status !== "draft") throw new Refusal(409, "Only a draft can be changed");
      const { counterparty_email: email, clauses } = row;
      return {
        counterparty_email: email && !email.includes("@") && "Enter an email address",
        clauses: before && clauses.some(({ body }) => !body.trim()) && "Each clause needs a text",
      };
    },
    // Of the party, the request gives just the source and the id; name, fee and contacts come from
    // the event's present parties. An unknown source ends in the same 404 as a party that has
    // left.
    onCreate({ eventId }, { sent }) {
      const party = partiesAt(world, eventId)[sent.source as Source]?.find(({ id }) => id === Number(sent.source_id));
      if (!party) throw new Refusal(404, "They are no longer on the event");
      return draftFor(world, eventId, party, sent.template_id);
    },
    // Works out the fields that follow from an edit. A chosen contact brings their name and
    // address, which replaces a typed one; without a contact the name is cleared and the typed
    // address stays. The fee is read from the clauses, and the stored one stays where feeIn finds
    // none.
    onChange(row) {
      const { signatory_contact_id, contacts, counterparty_email, fee_cents } = row;
      const signer = contacts.find(({ id }) => id === signatory_contact_id);
      return {
        signatory_name: signer?.name ?? null,
        counterparty_email: signer?.email ?? counterparty_email,
        fee_cents: feeIn(row, offerTo(world, row.talent_booking_id)?.deal_type) ?? fee_cents,
      };
    },
  });

  /** Sending and reminding answer with the contract beside how it went. */
  const bodyOf = (row: object) => ({ data: { contract: row } });
  addAction("send", (row, { sent, user }) => sendContract(world, row, user, sent.message), undefined, bodyOf);
  const remind = (row: ContractRow, { user }: Asked) => {
    if (row.status !== "sent") throw new Refusal(409, "This contract no longer waits for them");
    // There is no reason where the links ended but the contract still stands, as after a corrected
    // address; emailLink then makes a new link. The history gets its entry only once the email
    // went out.
    const reason = whyOff(world, row);
    if (reason) throw new Refusal(422, reason);
    emailLink(world, row, "Your contract is waiting for your signature");
    return remindedNow(world, row, user);
  };
  addAction("remind", remind, undefined, bodyOf);

  addAction("revise", (row, { user }) => {
    if (!/^(sent|declined|counterparty_signed)$/.test(row.status))
      throw new Refusal(409, "This contract can't be changed any more");
    // The old links go first, so nobody can sign the text that is about to change. draftAgain
    // resets the signatures and the sending times, while step adds to the history.
    stopLinksOf(world, row);
    return { ...step(world, row, "draft", user), ...draftAgain(world, row) };
  });

  /**
   * What both have signed is on the booking and in its offer, which is under contract. A share of the sales that was
   * settled already stays on the booking, and not the guarantee.
   */
  function keepTerms(row: ContractRow, user: UserRow): void {
    const { eventId, talent_booking_id, clauses, currency } = row;
    const offer = offerTo(world, talent_booking_id);
    // With a settled share, act stays undefined, which skips both the fee and the deposit below.
    // The offer can still become contracted.
    const hasShare = !!offer && offer.deal_kind !== "flat" && isOfferSettled(world, offer);
    const act = hasShare ? undefined : artists(world).find(talent_booking_id ?? "");
    const fee = feeIn(row, offer?.deal_type);
    // The fee is a bare number, so it moves over only in the booking's own currency, where none
    // counts as GBP: 1200 EUR must not turn into 1200 GBP.
    if (act && fee && fee !== act.fee_amount_cents && currency === (act.fee_currency ?? "GBP"))
      amend(world, "talent_booking", act, { fee_amount_cents: fee }, user);
    const party = partiesAt(world, eventId).performer.find(({ id }) => id === talent_booking_id);
    const deposit = party && depositIn(clauses, party);
    const isDepositPaid = isPaid(world, { eventId, payable_kind: "deposit", payable_id: Number(talent_booking_id) });
    if (act && deposit && !isDepositPaid && !isDeepStrictEqual({ ...act, ...deposit }, act))
      amend(world, "talent_booking", act, deposit, user);
    // An offer that isn't agreed is left alone. In another currency than the contract's, an agreed
    // one keeps the guarantee it had.
    if (!offer || !isAgreed(offer)) return;
    const guarantee_cents = fee && currency === offer.currency ? fee : offer.guarantee_cents;
    changeOffer(world, offer, { status: "contracted", guarantee_cents }, user);
  }

  addAction("countersign", (row, { sent, user }) => {
    if (row.status !== "counterparty_signed") throw new Refusal(409, "They haven't signed this contract");
    const name = String(sent.signer_name ?? "").trim();
    if (name.length < 2 || !sent.consent_text) throw new Refusal(400, "Agree and enter your name");
    const at = toApiTime(world.now());
    const own = { party: "organiser", name, at, via_orin: false, on_behalf_of: null } as const;
    // The row itself doesn't have the organiser's signature yet, so the emails are made from this
    // copy, which shows both.
    const signed = { ...row, signatures: [...row.signatures, own] };
    for (const to of [row.counterparty_email, user.email])
      if (to) sendMessage(world, { to, subject: `Signed by both: ${row.title}`, html: htmlOf(world, signed) });
    keepTerms(row, user);
    return { ...step(world, row, "fully_signed", user), signatures: signed.signatures };
  });

  addAction("void", (row, { sent, user }) => {
    const reason = String(sent.reason ?? "").trim();
    if (row.status === "voided") throw new Refusal(409, "This contract was already cancelled");
    if (!reason) throw new Refusal(400, "Enter a reason");
    stopLinksOf(world, row);
    const offer = offerTo(world, row.talent_booking_id);
    const isSigned = (each: ContractRow) =>
      each.status === "fully_signed" && each !== row && each.talent_booking_id === row.talent_booking_id;
    // The last other signed contract for the same booking, such as the one that this row amended.
    const inForce = contracts(world).all(isSigned).at(-1);
    // The earlier terms come back only if the booking still has the fee of the voided contract.
    // Signed at 1000 and amended to 1200, voiding the amendment restores 1000, but not if the
    // booking has since been set to 1300.
    const fee = artists(world).find(row.talent_booking_id ?? "")?.fee_amount_cents;
    // Without its amendment, the contract holds as it was.
    if (inForce && fee === row.fee_cents) keepTerms(inForce, user);
    if (offer?.status === "contracted" && !inForce) changeOffer(world, offer, { status: "accepted" }, user);
    return { ...step(world, row, "voided", user), void_reason: reason };
  });

  // What both have signed stays as it is: the changed terms are a contract of their own.
  app.post(`${path}/:id/amend`, async (c) => {
    const signed = await rowFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const copy = oncePerRequestKey(c, world, () => {
      if (signed.status !== "fully_signed") throw new Refusal(409, "Only a signed contract can be amended");
      const title = `Amendment: ${signed.title.replace(/^Amendment: /, "")}`;
      // The clone keeps the draft's clauses and contacts apart from the signed row's. draftAgain
      // has to come after it, to override the status, signatures and heading, and the empty
      // history starts the amendment afresh.
      const draft = { ...structuredClone(signed), ...draftAgain(world, signed), title, history: [] };
      return enter<ContractRow>(world, CONTRACT, contracts, draft, user);
    });
    return c.json({ data: showRecord(world, user, copy, CONTRACT) }, 201);
  });

  app.get(`${path}/:id/signed-copy`, async (c) => {
    const row = await rowFor(c);
    if (!isSignedByBoth(row)) throw new Refusal(404, "Both have to sign this contract first");
    return c.json({ data: { html: signedCopyOf(world, row) } });
  });
}
