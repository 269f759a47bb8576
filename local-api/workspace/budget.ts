// The one budget of an event: sections with their estimates, what is planned in them, and what was really paid or taken.
import { Refusal, readAttributes, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { movesWithEvent } from "../artists/programme.ts";
import { currencyOf } from "../events/event-rules.ts";
import { freeKey } from "../names.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, userFor } from "../rights.ts";
import { PER_DOLLAR } from "../sales/figures.ts";
import { toIso } from "../times.ts";
import type { World } from "../world.ts";
import { newSections, seedActuals, seedPlanItems } from "./budget-seed.ts";
import { addCollection, amend, noNumber, noText, workspaceTable, type WorkspaceRow } from "./collection.ts";

// Unlike other records of the workspace, these have their fields in camel case.
const addedSection = { label: "", type: "expense" };
/**
 * A null estimateAmountCents means that no estimate has been entered, and budgetAt then shows the
 * whole estimate as null; 0 is a real estimate. The create route is given only addedSection, so
 * the key comes from onCreate and an estimate from the PATCH route further down.
 */
export const sectionFields = {
  ...addedSection,
  key: "",
  estimateAmountCents: noNumber,
  estimateCurrency: noText,
  estimateNote: noText,
};
export const planItemFields = {
  sectionKey: "",
  label: "",
  type: "expense",
  amountCents: noNumber,
  currency: noText,
  note: noText,
  group: noText,
  done: false,
};
export const actualFields = {
  sectionKey: "",
  label: "",
  amountCents: 0,
  currency: "",
  note: noText,
  incurredOn: noText,
};
/** Where a line belongs, whether it was planned or follows from another record. */
const placeFields = { line_key: "", stage_id: noNumber, event_date: noText, is_hidden: false };

/**
 * Seeded with nothing, because an event's sections are made when they are first asked for. Read
 * them through budgetSectionsAt, or an event that nobody has looked at yet seems to have none.
 */
const sections = workspaceTable(sectionFields, () => []);
export const planItems = workspaceTable(planItemFields, seedPlanItems);
export const budgetActuals = workspaceTable(actualFields, seedActuals);
const places = workspaceTable(placeFields, () => []);
movesWithEvent("budget_line", places, ({ event_date }, moved) => ({ event_date: moved(event_date) }));

const ofEvent = (eventId: string) => (row: { eventId: string }) => row.eventId === eventId;

/** Every event has a budget, which starts with the usual sections. */
export function budgetSectionsAt(world: World, eventId: string) {
  // Even a plain read may write here: an event without a section gets the usual ones at version 1,
  // and nothing is announced for them. With at least one section present, the rows are returned as
  // they are.
  const known = sections(world).all(ofEvent(eventId));
  if (known.length) return known;
  const at = toIso(world.now());
  return newSections(eventId).map((section) =>
    sections(world).create({ ...section, eventId, version: 1, created_at: at, updated_at: at }),
  );
}

/**
 * Ignores case and surrounding spaces, so " Catering " and "catering" count as one name.
 */
const isNamed = (label: string) => {
  const nameOf = (text: string) => text.trim().toLowerCase();
  return (section: { label: string }) => nameOf(section.label) === nameOf(label);
};

/**
 * What is copied from an earlier event comes with the section that it stands in, and with what each may come to. Answers
 * the section's key here: that of one's own may be another one's there.
 */
export function bringSections(world: World, { sectionKey }: { sectionKey: string }, from: string, to: string): string {
  // The usual keys mean the same section in every event, even after it was renamed. Other keys
  // were made from a label within one event, so across events those sections are matched by name.
  const usual = newSections(to).map(({ key }) => key);
  let keyHere = sectionKey;
  for (const section of budgetSectionsAt(world, from)) {
    const { key, label, estimateAmountCents, estimateCurrency, estimateNote } = section;
    // Besides the section asked for, those with an estimate are brought along too. One that has
    // neither an estimate nor the requested key is passed over.
    if (estimateAmountCents === null && key !== sectionKey) continue;
    // Read again on each pass, so that a section created in the pass before counts when names are
    // matched and a free key is sought.
    const here = budgetSectionsAt(world, to);
    const isUsual = usual.includes(key);
    // A usual section is sought by key first, then any section by label. If one is found, it takes
    // over the estimate only where it has none: with 50000 there and 80000 in the earlier event,
    // 50000 stays.
    let same = here.find((each) => isUsual && each.key === key) ?? here.find(isNamed(label));
    if (!same) {
      const copy = { ...section, key: isUsual ? key : freeKey(label, here), eventId: to, version: 1 };
      same = sections(world).create(copy);
    } else if (same.estimateAmountCents === null && estimateAmountCents !== null)
      amend(world, "budget_section", same, { estimateAmountCents, estimateCurrency, estimateNote });
    if (key === sectionKey) keyHere = same.key;
  }
  // Still the key that was passed in if the earlier event has no such section.
  return keyHere;
}

/**
 * Builds the whole budget as the pages get it. Items are joined to sections by sectionKey alone,
 * so one whose key matches no section of the event doesn't appear.
 */
export function budgetAt(world: World, eventId: string) {
  const inSection = <Row extends { sectionKey: string }>(rows: Row[], key: string) =>
    rows.filter(({ sectionKey }) => sectionKey === key);
  const planned = planItems(world).all(ofEvent(eventId));
  const actuals = budgetActuals(world).all(ofEvent(eventId));
  return {
    sections: budgetSectionsAt(world, eventId).map((section) => ({
      id: Number(section.id),
      key: section.key,
      label: section.label,
      type: section.type,
      revision: section.version,
      estimate:
        section.estimateAmountCents === null
          ? null
          : {
              amount_cents: section.estimateAmountCents,
              currency: section.estimateCurrency,
              note: section.estimateNote,
            },
      plan_items: inSection(planned, section.key).map((item) => ({
        id: Number(item.id),
        label: item.label,
        type: item.type,
        amount_cents: item.amountCents,
        currency: item.currency,
        note: item.note,
        group: item.group,
        done: item.done,
        revision: item.version,
      })),
      actual_items: inSection(actuals, section.key).map((item) => ({
        id: Number(item.id),
        label: item.label,
        amount_cents: item.amountCents,
        currency: item.currency,
        note: item.note,
        incurred_on: item.incurredOn,
      })),
    })),
    /** What one dollar buys. */
    exchange_rates: PER_DOLLAR,
    rates_as_of: toIso(world.now()),
  };
}

/**
 * Whole cents from 0 upwards: 1250 passes, 12.5 and -1 don't. Null fails the first test, so the
 * comparison after it only ever sees a number.
 */
const isAmount = (cents: number | null) => Number.isSafeInteger(cents) && cents! >= 0;

export function addBudgetRoutes(api: Api): void {
  const { app, world } = api;
  const base = "intelligence/budget";
  const shared = {
    readers: "event.finances",
    // Answers with the whole budget instead of the single record, plus that record's id. It relies
    // on the names `id` and `event_id` that showRecord gives.
    one: (shown: object) => {
      const { id, event_id } = shown as { id: number; event_id: number };
      return { ...budgetAt(world, String(event_id)), created_item_id: id };
    },
  } as const;

  // A field that is fine gets false, one that isn't gets its message. Looking up the sections also
  // creates the usual ones, so the first entry of an untouched budget can already name one of
  // them.
  const checkEntry = ({ eventId, sectionKey, label }: WorkspaceRow & { sectionKey: string; label: string }) => ({
    label: !label.trim() && "Required",
    sectionKey:
      !budgetSectionsAt(world, eventId).some(({ key }) => key === sectionKey) && "The budget has no such section",
  });

  // `own` is the section being renamed, which may keep its name or change only its case. It is
  // recognised by identity, so pass the row that budgetSectionsAt returned and not a copy.
  const checkLabel = ({ eventId, label }: { eventId: string; label: string }, own?: object) => {
    const isTaken = budgetSectionsAt(world, eventId).some((each) => each !== own && isNamed(label)(each));
    return { label: (!label.trim() && "Required") || (isTaken && "The budget has this section already") };
  };

  app.get(`/api/event/:eventId/${base}/derived`, (c) => c.json(budgetAt(world, eventFor(c, "event.finances").id)));

  addCollection(api, {
    ...shared,
    path: `${base}/sections`,
    kind: "budget_section",
    table: sections,
    only: ["create", "remove"],
    fields: addedSection,
    check: (section) => checkLabel(section),
    // Items refer to this key and not to the label, which is why a later renaming leaves them in
    // their section.
    onCreate: ({ eventId, label }) => ({ key: freeKey(label, budgetSectionsAt(world, eventId)) }),
    onRemove({ eventId, key }) {
      const isIn = (row: WorkspaceRow & { sectionKey: string }) => row.eventId === eventId && row.sectionKey === key;
      // This stands before the loop, so that a refusal leaves the planned items untouched.
      // Recorded actuals block the removal, while planned items go with the section.
      if (budgetActuals(world).all(isIn).length)
        throw new Refusal(409, "Remove what was recorded in this section first", { code: "has_actuals" });
      for (const { id } of planItems(world).all(isIn)) planItems(world).remove(id);
    },
  });

  app.patch(`/api/event/:eventId/${base}/sections`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const sent = await readAttributes<
      Partial<typeof sectionFields> & { sectionKey: string; expectedRevision?: number; clearEstimate?: boolean }
    >(c);
    // Nothing is awaited between finding the section and amending it, so the version compared
    // below is still the current one when the change is written.
    const write = () => {
      const section = budgetSectionsAt(world, eventId).find(({ key }) => key === sent.sectionKey);
      if (!section) throw new Refusal(404, "This section doesn't exist any more");
      // Without an expectedRevision the section's own version is compared with itself, and the
      // change goes through. On a conflict the answer carries the section as it is now.
      if ((sent.expectedRevision ?? section.version) !== section.version)
        throw new Refusal(409, "Somebody else has changed this", {
          data: budgetAt(world, eventId).sections.find(({ key }) => key === section.key),
          beside: { error: "version_conflict" },
        });
      // A blank label isn't refused; it counts as not sent, here and in the amendment below.
      if (sent.label?.trim()) refuseFields(checkLabel({ eventId, label: sent.label }, section));
      const { estimateAmountCents: cents, estimateCurrency: currency, estimateNote: note = null } = sent;
      // Undefined leaves the estimate alone, but null is refused: clearing goes through
      // clearEstimate. An amount needs its currency in the same request, and without a note it
      // empties the earlier one.
      if (cents !== undefined && (!isAmount(cents) || !currencyOf(currency ?? "")))
        throw new Refusal(422, "Enter an amount");
      // Spreading false, undefined or an empty text adds nothing, so only what was sent is
      // changed. The clearing comes last and wins: 50000 sent together with clearEstimate leaves
      // no estimate.
      amend(
        world,
        "budget_section",
        section,
        {
          ...(sent.label?.trim() && { label: sent.label.trim() }),
          ...(cents !== undefined && { estimateAmountCents: cents, estimateCurrency: currency, estimateNote: note }),
          ...(sent.clearEstimate && { estimateAmountCents: null, estimateCurrency: null, estimateNote: null }),
        },
        userFor(c, "signedIn"),
      );
      return budgetAt(world, eventId);
    };
    return c.json(oncePerRequestKey(c, world, write, sent));
  });

  addCollection(api, {
    ...shared,
    path: `${base}/plan-items`,
    kind: "budget_plan_item",
    section: "budget",
    table: planItems,
    only: ["create", "change", "remove"],
    fields: planItemFields,
    // A planned item may do without an amount, and its currency is then not checked. With an
    // amount, 0 included, it needs a valid currency.
    check: (item) => ({
      ...checkEntry(item),
      amountCents: item.amountCents !== null && !isAmount(item.amountCents) && "Enter an amount",
      currency: item.amountCents !== null && !currencyOf(item.currency ?? "") && "Choose a currency",
    }),
  });

  addCollection(api, {
    ...shared,
    path: `${base}/actuals`,
    kind: "budget_actual",
    writers: "event.recordActuals",
    table: budgetActuals,
    only: ["create", "change", "remove"],
    fields: actualFields,
    // Unlike a planned item, an actual must have an amount, so null is refused here.
    check: (item) => ({
      ...checkEntry(item),
      amountCents: !isAmount(item.amountCents) && "Enter an amount",
      currency: !currencyOf(item.currency ?? "") && "Choose a currency",
    }),
  });

  // `refersTo` makes the collection refuse a stage of another event, and sets stage_id to null
  // once the stage is removed.
  addCollection(api, {
    path: "budget-lines",
    kind: "budget_line",
    readers: "event.finances",
    table: places,
    fields: placeFields,
    refersTo: { stage: ["stage_id"] },
  });
}
