// Changes show at once, laid over the server's rows, and are sent then.
import { getI18n } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import {
  conflictCopyOf,
  failureStatus,
  isAbortError,
  isPassingFailure,
  isVersionConflict,
  settlesEarlierTry,
  unclearOutcome,
} from "@/kernel/api/failures";
import { optional, parse, readSaved, UnreadableAnswer } from "@/kernel/api/record";
import { newRequestKey, requestKeyHeader } from "@/kernel/api/request-key";
import { noteChange } from "@/kernel/cache/freshness";
import { queryClient } from "@/kernel/cache/query-client";
import { readAgain, refresh } from "@/kernel/cache/refresh";
import { askForAssistant } from "@/kernel/desktop";
import { changesOf } from "@/kernel/form/form-values";
import { isSameOnceSaved } from "@/kernel/form/same-values";
import { keyOfSameWish, triedNow, unanswered, wishOfEntry } from "@/kernel/form/same-wish";
import { tellUnlessClaimed } from "@/kernel/form/untold-failures";
import { endDoubt, wentThrough } from "@/kernel/store/notices";
import type { Collection, WorkspaceRecord } from "./collection";
import { changeRows, collectionQuery, dropRow, isSent, pathOf, takeRow } from "./collection-rows";
import { describeEventManagementFailure, describeSectionFailure } from "./describe-failure";
import { openEditConflict } from "./live/edit-conflict";
import { sharedValue } from "@/kit/browser/shared-value";
import { refuseUnsent } from "./live/unsent-fields";

type Overlay<Row extends WorkspaceRecord = WorkspaceRecord> = (rows: Row[]) => Row[];

/** What the server hasn't answered yet, by the path of its list and in the order of its making. */
export const unsentChanges = sharedValue<Readonly<Record<string, readonly Overlay[]>>>({});

/** A list with what is on its way to the server. */
export const withUnsent = <Row extends WorkspaceRecord>(rows: Row[], changes: readonly Overlay[] = []): Row[] =>
  changes.reduce<WorkspaceRecord[]>((result, change) => change(result), rows) as Row[];

/** The records that were made on this page, by the ids that serve until the server has given its own. */
const creations = new Map<string, { id?: string; done: Promise<WorkspaceRecord> }>();
const TEMPORARY_ID = /"(new-[\w-]+)"/g;

export const ownCreations = (): Promise<unknown> => Promise.allSettled([...creations.values()].map(({ done }) => done));

/** The values as they can be sent: one that names a record which is still being made waits for it. */
async function withRealIds<Values>(values: Values): Promise<Values> {
  let text = JSON.stringify(values);
  const found = [...text.matchAll(TEMPORARY_ID)].map(([, id = ""]) => id);
  for (const id of found) text = text.replaceAll(id, (await creations.get(id)?.done)?.id ?? id);
  return found.length ? (JSON.parse(text) as Values) : values;
}

/** The writes to one record, which go in turn. */
interface Turns {
  last: Promise<unknown>;
  /** From the first to the last of these versions, nobody else has changed the record. */
  own?: { first: number; last: number };
  /** What was changed without an answer, and may be saved. */
  unanswered?: object;
}
/** By the list's query, so that they are forgotten with it, and by the record. */
const turnsByList = new WeakMap<object, Map<string, Turns>>();

/** The creations that may have been carried out although no answer came, with the ids that their list had before. */
const unclear = new Map<string, ReturnType<typeof triedNow> & { known: Set<string> }>();

/**
 * Only the changed fields: for others, the page may have a fallback in place of what it doesn't know. A subject's kind
 * and id go together, and an amount goes with its currency.
 */
function changedBody(before: object, after: object): object {
  const changes = changesOf(before, after);
  const changed = Object.keys(changes);
  const goesAlong = (name: string) =>
    (name.startsWith("subject_") && changed.some((each) => each.startsWith("subject_"))) ||
    (name.endsWith("currency") && changed.some((each) => each.endsWith("_cents")));
  return { ...Object.fromEntries(Object.entries(after).filter(([name]) => goesAlong(name))), ...changes };
}

export function writesOf<Row extends WorkspaceRecord>(collection: Collection<Row>, eventId: string) {
  const path = pathOf(collection, eventId);
  const { queryKey } = collectionQuery(collection, eventId);
  const isRecord = (id: string) => (row: Row) => row.id === id || row.id === creations.get(id)?.id;
  const heldRow = (id: string) => queryClient.getQueryData<Row[]>(queryKey)?.find(isRecord(id));

  function takeTurns(id: string, turns?: Turns): Turns {
    const list = queryClient.getQueryCache().build(queryClient, { queryKey });
    const ofList = turnsByList.get(list) ?? new Map<string, Turns>();
    const ofRecord = turns ?? ofList.get(id) ?? { last: Promise.resolve() };
    turnsByList.set(list, ofList.set(id, ofRecord));
    return ofRecord;
  }

  /** Leaves the server's rows as they are, and says why. */
  async function giveUp(
    failure: unknown,
    id: string,
    name: string,
    reapply?: (current: Row) => unknown,
  ): Promise<void> {
    if (isAbortError(failure)) return;
    if (settlesEarlierTry(failure, true)) endDoubt(name);
    const { errors } = collection;
    const words =
      unclearOutcome(failure) ??
      (errors ? describeSectionFailure(errors, failure) : describeEventManagementFailure(failure));
    if (!isVersionConflict(failure)) {
      if (failureStatus(failure) === 404 || isPassingFailure(failure)) void refresh({ path });
      return tellUnlessClaimed(failure, words, name);
    }
    const copy = parse(optional(collection.of), conflictCopyOf(failure));
    if (copy) takeRow(collection, eventId, copy);
    else await refresh({ path });
    const current = heldRow(id);
    tellUnlessClaimed(failure, words, name, () =>
      openEditConflict({
        entityLabel: getI18n().t(collection.label),
        reapply: current && reapply ? () => void reapply(current) : null,
      }),
    );
  }

  /** For a write whose answer holds no record: the list as it is by now, or nothing where it can't be read. */
  async function readRows(): Promise<Row[] | undefined> {
    await readAgain({ queryKey, exact: true });
    const list = { ...collectionQuery(collection, eventId), staleTime: Infinity };
    return queryClient.fetchQuery(list).catch(() => undefined);
  }

  async function write<Answer>(
    id: string,
    overlay: Overlay<Row>,
    send: (turns: Turns) => Promise<Answer>,
    reapply?: (current: Row) => unknown,
    /** All tries have the same. */
    name = `${path} ${id}`,
  ): Promise<Answer> {
    if (!isSent(collection)) {
      changeRows(collection, eventId, overlay);
      return heldRow(id) as Answer;
    }
    const shown = overlay as unknown as Overlay;
    const show = (next: (changes: readonly Overlay[]) => readonly Overlay[]) =>
      unsentChanges.set({ ...unsentChanges.get(), [path]: next(unsentChanges.get()[path] ?? []) });
    const turns = takeTurns(id);
    const before = turns.last.catch(() => {});
    const outcome = (async () => {
      await Promise.all([before, askForAssistant()]);
      return send(turns);
    })();
    turns.last = outcome;
    show((changes) => [...changes, shown]);
    try {
      const answer = await outcome;
      wentThrough(name);
      return answer;
    } catch (failure) {
      await giveUp(failure, id, name, reapply);
      throw failure;
    } finally {
      noteChange();
      show((changes) => changes.filter((each) => each !== shown));
    }
  }

  /** Whoever doesn't wait for the outcome needn't catch it: the user is told in any case. */
  function told<Answer>(outcome: Promise<Answer>): Promise<Answer> {
    outcome.catch(() => {});
    return outcome;
  }

  /** What a write has made whose answer doesn't hold it. */
  async function findNew(values: Partial<Row>, known: Set<string>): Promise<Row> {
    const found = ((await readRows()) ?? []).filter(({ id }) => !known.has(id));
    const isMade = (row: Row) =>
      isSameOnceSaved(collection.toBody(row), collection.toBody({ ...row, ...values, id: row.id }));
    const made = found.findLast(isMade) ?? (found.length === 1 ? found[0] : undefined);
    if (!made) throw new UnreadableAnswer("The list doesn't tell which record is the new one.");
    return made;
  }

  /** In the demonstration, which has no server to number the records. */
  const nextId = () => {
    const ids = (queryClient.getQueryData<Row[]>(queryKey) ?? []).map((row) => Number(row.id));
    return String(Math.max(0, ...ids.filter(Number.isFinite)) + 1);
  };

  /** Fields that aren't given start as the record's fallbacks. */
  function add(values: Partial<Omit<Row, "id" | "version">>): Promise<Row> {
    const id = isSent(collection) ? `new-${newRequestKey()}` : nextId();
    const fallbacks = parse(collection.of, { id });
    const draft = { ...fallbacks, ...values, id };
    if (import.meta.env.DEV && isSent(collection)) refuseUnsent(collection, fallbacks, draft);
    // As the server gets it: what is the page's own, such as a time, makes no other record of it.
    const print = `${path} ${JSON.stringify(collection.toBody({ ...draft, id: "" }))}`;
    const wish = wishOfEntry(print);
    const tried = unclear.get(print);
    const earlier = keyOfSameWish(tried) ?? (wish && unanswered.keyOf(wish));
    const key = earlier ?? newRequestKey();
    function settle() {
      unclear.delete(print);
      if (wish) unanswered.forget(wish);
    }

    async function send(turns: Turns): Promise<Row> {
      const ready = await withRealIds(values);
      const body = collection.toBody({ ...draft, ...ready });
      const rows = queryClient.getQueryData<Row[]>(queryKey) ?? [];
      const known = tried?.key === key ? tried.known : new Set(rows.map((each) => each.id));
      unclear.set(print, { ...triedNow(key), known });
      if (wish) unanswered.keep(wish, { key });
      const answer = await apiClient.post(path, body, { headers: requestKeyHeader(key) }).catch((failure: unknown) => {
        if (settlesEarlierTry(failure, !!earlier)) settle();
        throw failure;
      });
      const row = readSaved(collection.of, answer, undefined) ?? (await findNew(ready as Partial<Row>, known));
      settle();
      creations.get(id)!.id = row.id;
      takeTurns(row.id, turns);
      takeRow(collection, eventId, row);
      return row;
    }
    const done = told(write(id, (rows) => [...rows, draft], send, undefined, print));
    creations.set(id, { done });
    return done;
  }

  /**
   * `row` is the record as the user saw it, by which the server can tell that somebody else was first. Of the changes,
   * only what differs from the record is sent, and the fields of the body that `always` names.
   */
  function change(row: Row, changes: Partial<Row>, always: readonly string[] = []): Promise<Row> {
    if (import.meta.env.DEV && isSent(collection))
      refuseUnsent(collection, heldRow(row.id) ?? row, { ...row, ...changes }, changes);
    async function send(turns: Turns): Promise<Row> {
      const { id, ...ready } = await withRealIds({ ...changes, id: row.id });
      const { own } = turns;
      const isOwn = own && row.version >= own.first && row.version <= own.last;
      const expected = isOwn ? own.last : row.version;
      const held = heldRow(id);
      const seen = held ?? row;
      const whole = collection.toBody({ ...seen, ...(ready as Partial<Row>) });
      const chosen = Object.entries(whole).filter(([name]) => always.includes(name));
      // Whoever goes back to the old value after a lost answer changes it, too.
      const perhaps = { ...seen, ...turns.unanswered };
      const takenBack = changedBody(collection.toBody(perhaps), collection.toBody({ ...perhaps, ...ready }));
      const changed = { ...takenBack, ...changedBody(collection.toBody(seen), whole), ...Object.fromEntries(chosen) };
      const isChanged = Object.keys(changed).length > 0;
      if (held && !isChanged) return held;
      // Once somebody has deleted the record, a form's `row` is all there is, and has the changes already.
      const body = isChanged ? changed : whole;
      const patch = (version: number) =>
        apiClient.patch(`${path}/${id}`, { ...body, expected_version: version || undefined });
      const sent = await patch(expected)
        .catch((failure: unknown) => {
          const copy = isVersionConflict(failure) && parse(optional(collection.of), conflictCopyOf(failure));
          const isOwnSave =
            turns.unanswered && copy && isSameOnceSaved(collection.toBody(copy), collection.toBody(perhaps));
          if (isOwnSave) return patch(copy.version);
          throw failure;
        })
        .catch((failure: unknown) => {
          if (isPassingFailure(failure)) turns.unanswered = { ...turns.unanswered, ...ready };
          throw failure;
        });
      const answer = readSaved(collection.of, sent, undefined) ?? (await readRows())?.find(isRecord(id));
      turns.unanswered = answer ? undefined : { ...turns.unanswered, ...ready };
      if (!answer) {
        changeRows(collection, eventId, lay);
        return { ...seen, ...(ready as Partial<Row>) };
      }
      turns.own = { first: isOwn ? own.first : expected, last: answer.version };
      takeRow(collection, eventId, answer);
      return answer;
    }
    const lay: Overlay<Row> = (rows) => rows.map((each) => (isRecord(row.id)(each) ? { ...each, ...changes } : each));
    return told(write(row.id, lay, send, (current) => change(current, changes, always)));
  }

  function remove(row: Row): Promise<void> {
    if (!isSent(collection)) return Promise.resolve(dropRow(eventId, collection.kind, row.id));
    async function send(): Promise<void> {
      const { id } = await withRealIds({ id: row.id });
      await apiClient.delete(`${path}/${id}`);
      dropRow(eventId, collection.kind, id);
    }
    return told(write(row.id, (rows) => rows.filter((each) => !isRecord(row.id)(each)), send));
  }

  return { add, change, remove };
}
