/*
 * Makes contracts for many recipients from one template, and sends them where that is wished. A
 * preview first tells what stands in the way and stores nothing. Creating a batch then lists its
 * recipients as "waiting", and the clock takes them one at a time: each turn makes one contract
 * and writes the outcome back into the list. That list is the only record of progress, so an
 * outcome must be stored before the next turn is set. When a batch is read, its outcomes are
 * joined with how the contracts stand now.
 */
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { SECOND } from "../clock.ts";
import { eventFor } from "../rights.ts";
import { toApiTime } from "../times.ts";
import { addCollection, amend, enter, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import type { UserRow, World } from "../world.ts";
import { clausesFor, partiesAt, type Party, type Source } from "./contract-parties.ts";
import { placeholdersIn, templatesAt } from "./contract-templates.ts";
import { CONTRACT, contracts, draftFor, hasContract, sendContract, step, type ContractRow } from "./contracts.ts";

/**
 * These are both the fields that a request may set and the defaults where it leaves them out, so a
 * request without "send" does send.
 */
const asked = {
  /** "booking", "trader" or "supplier". */
  source_kind: "booking",
  recipient_ids: [] as number[],
  template_id: 0,
  /** Each is sent at once; else they stay drafts. */
  send: true,
};

interface Recipient {
  id: number;
  name: string;
  /** "waiting", "sent", "uncertain", "drafted", "failed" or "skipped". */
  status: string;
  /**
   * This can stand beside "drafted" too: the contract was made, but sending it was refused.
   */
  error_code: string | null;
  contract_id: number | null;
  /** One that they had before: another was wished all the same. */
  had_contract: boolean;
}

const batchFields = {
  ...asked,
  template_name: "",
  /** "not_started", "working" or "finished". */
  status: "working",
  recipients: [] as Recipient[],
  finished_at: noText,
};

type Asked = typeof asked;
type BatchRow = WorkspaceRow & typeof batchFields;

export const contractBatches = workspaceTable(batchFields, () => []);

const KIND = "contract_batch";
const SOURCES: Record<string, Source> = { booking: "performer", trader: "trader", supplier: "supplier" };

/**
 * An id counts only within its source, as an act and a trader can both be number 3. The parties
 * are gathered anew on each call, so a trader who is no longer approved isn't found.
 */
const partyIn = (world: World, eventId: string, { source_kind }: Asked, recipient: number): Party | undefined =>
  partiesAt(world, eventId)[SOURCES[source_kind] ?? "performer"].find(({ id }) => id === recipient);

function templateOf(world: World, eventId: string, { template_id }: Asked) {
  const template = templatesAt(world, eventId).find(({ id }) => Number(id) === template_id);
  if (!template) throw new Refusal(404, "This template doesn't exist any more");
  return template;
}

/** Makes one recipient's contract, and sends it where that was wished. */
function carryOut(world: World, batch: BatchRow, { id, had_contract }: Recipient, user: UserRow): Partial<Recipient> {
  // Looked up again at their turn, as they may have gone since the batch was made.
  const party = partyIn(world, batch.eventId, batch, id);
  if (!party) return { status: "skipped", error_code: "not_found" };
  // Whoever had a contract when the batch was made gets another on purpose; whoever got one since
  // then is skipped.
  if (!had_contract && hasContract(world, party)) return { status: "skipped", error_code: "has_contract" };
  const draft = { ...draftFor(world, batch.eventId, party, batch.template_id), eventId: batch.eventId };
  const row = enter<ContractRow>(world, CONTRACT, contracts, draft, user);
  // Every outcome from here on builds on this one, so the contract's id is kept even where sending
  // fails.
  const made = { contract_id: Number(row.id), status: "drafted", error_code: null };
  if (!batch.send) return made;
  try {
    amend(world, CONTRACT, row, sendContract(world, row, user), user);
    return { ...made, status: "sent" };
  } catch (failure) {
    // Only a refusal is an outcome for this recipient; any other error is thrown on.
    if (!(failure instanceof Refusal)) throw failure;
    // A refusal other than 502 leaves the contract a draft, with the refusal's own code or else
    // "other".
    if (failure.status !== 502) return { ...made, error_code: failure.more.code ?? "other" };
    // After a 502 nobody knows whether the message went out, so the contract is marked as sent,
    // while the batch keeps it as "uncertain".
    amend(world, CONTRACT, row, { ...step(world, row, "sent", user), sent_at: toApiTime(world.now()) }, user);
    return { ...made, status: "uncertain", error_code: "may_not_have_arrived" };
  }
}

/** Goes through the recipients by the clock, four a second. */
function work(world: World, batch: BatchRow, user: UserRow): void {
  // Each turn sets the next one only when it is done. With 40 recipients the last has its turn
  // after 10 seconds, and the batch finishes a quarter of a second later.
  world.clock.after(SECOND / 4, () => {
    const next = batch.recipients.find(({ status }) => status === "waiting");
    if (!next)
      return amend<BatchRow>(world, KIND, batch, { status: "finished", finished_at: toApiTime(world.now()) }, user);
    const outcome = { ...next, ...carryOut(world, batch, next, user) };
    // The entry is matched as an object and not by id, so if an id is listed twice only the one at
    // hand changes. Without this step the next turn would find the same recipient waiting.
    amend<BatchRow>(world, KIND, batch, { recipients: batch.recipients.map((one) => (one === next ? outcome : one)) });
    return work(world, batch, user);
  });
}

function show(world: World, { recipients, created_at }: BatchRow) {
  const shown = recipients.map((recipient) => {
    const contract = contracts(world).find(recipient.contract_id ?? 0);
    // Whoever was reminded since or has answered has it.
    const hasArrived = recipient.status === "uncertain" && (contract?.status !== "sent" || contract.reminded_at);
    // Only the answer says "sent" here; the stored recipient stays "uncertain".
    return {
      ...recipient,
      ...(hasArrived && { status: "sent", error_code: null }),
      contract_status: contract?.status ?? null,
    };
  });
  // Counted from what is shown, so an uncertain contract that proved to have arrived counts as
  // sent. A status that nobody has is given as 0.
  const count = (name: string) => [name, shown.filter(({ status }) => status === name).length];
  return {
    contracts: shown,
    recipient_count: recipients.length,
    counts: Object.fromEntries(["sent", "drafted", "uncertain", "failed", "skipped", "waiting"].map(count)),
    created_at,
  };
}

export function addContractBatchRoutes(api: Api): void {
  const { app, world } = api;

  app.post("/api/event/:eventId/contract-batches/preview", async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const sent = { ...asked, ...(await readAttributes<Partial<Asked>>(c)) };
    const template = templateOf(world, eventId, sent);
    // Ids without a party drop out here and come back only as a number: of 5 asked and 4 found, 1
    // is not_found.
    const parties = sent.recipient_ids.flatMap((id) => partyIn(world, eventId, sent, id) ?? []);
    const entries = parties.map((party) => {
      // Placeholders still in braces once the party's values are filled in are details that nobody
      // has entered, such as {{fee}} where no fee is known.
      const missing = placeholdersIn(clausesFor(world, eventId, party, template.clauses));
      return {
        id: party.id,
        name: party.name,
        has_contract: hasContract(world, party),
        problem: missing.length ? "needs_details" : sent.send && !party.email ? "no_email" : null,
        fee_cents: party.fee_cents,
        currency: party.currency,
        missing,
      };
    });
    const count = (test: (entry: (typeof entries)[number]) => boolean) => entries.filter(test).length;
    // An entry has one problem at most, and missing details come before a missing address. An
    // earlier contract is counted apart from these, so one entry can add to both.
    const counts = {
      no_email: count(({ problem }) => problem === "no_email"),
      needs_details: count(({ problem }) => problem === "needs_details"),
      has_contract: count(({ has_contract }) => has_contract),
      not_found: sent.recipient_ids.length - parties.length,
    };
    return c.json({ data: { template_name: template.name, counts, contracts: entries } });
  });

  const { addAction } = addCollection<BatchRow>(api, {
    path: "contract-batches",
    kind: KIND,
    table: contractBatches,
    readers: "event.finances",
    only: ["list", "read", "create"],
    fields: asked,
    arrange: (rows) => rows.toReversed(),
    also: show,
    check: ({ recipient_ids }) => ({ recipient_ids: !recipient_ids.length && "Choose somebody" }),
    onCreate(batch, { user }) {
      const template = templateOf(world, batch.eventId, batch);
      // Unlike in the preview, somebody who isn't found stays in the list, without a name, and is
      // skipped at their turn.
      const recipients = batch.recipient_ids.map((id) => {
        const party = partyIn(world, batch.eventId, batch, id);
        const had_contract = !!party && hasContract(world, party);
        return { id, name: party?.name ?? "", status: "waiting", error_code: null, contract_id: null, had_contract };
      });
      // This only sets the clock, so the recipients returned below are on the batch before the
      // first turn looks for them.
      work(world, batch, user);
      return { status: "working", finished_at: null, template_name: template.name, recipients };
    },
  });

  addAction("start", (batch, { user }) => {
    // Starting a batch that is already at work would set a second run of turns going over the same
    // list.
    if (batch.status !== "not_started") throw new Refusal(409, "These contracts have already been started");
    work(world, batch, user);
    return { status: "working" };
  });
}
