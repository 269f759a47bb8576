import { queryOptions } from "@tanstack/react-query";
import { textOr } from "@/kernel/api/fallback-fields";
import { contentOf, flag, id, list, number, optional, parse } from "@/kernel/api/record";
import { readAnswer, record, text, UnreadableAnswer, type Infer } from "@/kernel/api/record";
import { holdsSecret } from "@/kernel/cache/query-options";
import { keyOfPath } from "@/kernel/cache/refresh";
import { deskClient, type DeskDoor } from "./desk-door";
import { deskQueueStore, DeskSyncAnswer, type DeskAction, type DeskSyncItem, type LabelledAction } from "./desk-queue";

export type PassDeskKind = "hand_out" | "meal_point";

export const DeskDietary = record({
  /** "vegetarian", "nut_allergy" and the like. */
  needs: list(text),
  note: text,
  /** Of the performer's party that the person belongs to. */
  partyNote: text,
  /** Null where the server doesn't say; then a need or a note is an answer. */
  answered: optional(flag),
  version: number,
});
export type DeskDietary = Infer<typeof DeskDietary>;

export const DeskPassCard = record({
  id,
  personName: text,
  role: text,
  groupName: text,
  organisation: text,
  passTypeName: text,
  status: textOr("waiting"),
  version: number,
  zones: list(record({ name: text, colour: textOr("blue") })),
  /** Empty for every day. */
  validDates: list(text),
  /** What stands in the way of the hand-over, or asks for a look first. */
  blockers: list(record({ code: text })),
  handedOver: optional(record({ toHolder: flag, toName: text })),
  dietary: DeskDietary,
  mealsToday: record({ left: number, entitled: number }),
  /** None for whoever gets no drinks at this desk. Whoever is entitled to no number of them has no limit. */
  drinksToday: optional(record({ left: number, entitled: optional(number) })),
  volunteerId: optional(text),
  hasPhoto: flag,
  photoUrl: text,
});
export type DeskPassCard = Infer<typeof DeskPassCard>;
type Holder = Pick<DeskPassCard, "id" | "personName">;

const DeskLookupResult = record({ exact: flag, matches: list(DeskPassCard) });
type DeskLookupResult = Infer<typeof DeskLookupResult>;

const GroupHandOver = record({ handedOver: list(DeskPassCard), skipped: list(record({})) });
type GroupHandOver = Infer<typeof GroupHandOver>;

type Keyed<Field extends keyof DeskAction = never> = Pick<DeskAction, "request_key" | Field>;

/** What the hand-out desk and the meal point can do, whichever door they stand behind. */
export function deskTransport(door: DeskDoor) {
  const { path, signedIn, canOverride, worker } = door;
  const client = deskClient(door);
  const lookup = async (kind: PassDeskKind, search: string, signal?: AbortSignal) =>
    readAnswer(DeskLookupResult, await client.get("passes", { params: { kind, search }, signal }));

  /** The pass as it now is: it is looked up where a deed is answered with nothing, or with a meal's own record. */
  async function cardAfter(kind: PassDeskKind, { id: passId, personName }: Holder, { data }: { data: unknown }) {
    const answer = parse(optional(DeskPassCard), contentOf(data));
    if (answer?.id === passId && answer.personName) return answer;
    // The deed is done, so that a failure of this must not be taken for its refusal.
    const found = await lookup(kind, personName).catch(() => undefined);
    const card = found?.matches.find((each) => each.id === passId);
    if (!card) throw new UnreadableAnswer("The pass can't be read again.");
    return card;
  }
  const postFor = async (kind: PassDeskKind, card: Holder, deed: string, body: object) =>
    cardAfter(kind, card, await client.post(`passes/${card.id}/${deed}`, body));

  return {
    path,
    signedIn,
    canOverride,
    /** A link is for one desk only. */
    queueName: (kind: PassDeskKind) => (signedIn ? `${worker} ${kind}` : worker),
    queueStore: deskQueueStore,
    /** Hands a pass over, gives a meal or takes one back, and answers with the pass as it now is. */
    carryOut: async (kind: PassDeskKind, { label: personName, ...action }: LabelledAction) =>
      cardAfter(kind, { id: action.pass_id ?? "", personName }, await client.post("actions", action)),
    /** The same for what has waited: the server answers each action by itself. */
    sync: async (kind: PassDeskKind, actions: DeskSyncItem[]) =>
      readAnswer(DeskSyncAnswer, await client.post("sync", { kind, actions })),

    lookup,
    // These need a connection.
    undoHandOver: (card: DeskPassCard, body: Keyed<"reason">) =>
      postFor("hand_out", card, "undo-hand-over", { ...body, expected_version: card.version }),
    recordInduction: (kind: PassDeskKind, card: Holder, body: Keyed) => postFor(kind, card, "induction", body),

    /** Somebody collects for several people of one group. */
    async groupHandOver(body: Keyed<"collected_by_name"> & { pass_ids: string[] }) {
      return readAnswer(GroupHandOver, await client.post("group-hand-over", body));
    },
    giveDrink: (card: Holder, body: Keyed<"override_reason">) => postFor("meal_point", card, "drinks", body),
    undoDrink: (card: Holder, body: Keyed) => postFor("meal_point", card, "drinks", { ...body, undo: true }),
    /** The teams whose meals somebody can collect. */
    mealTeams: () => client.get("meal-teams"),
    collectMeals: (teamId: string, body: Keyed<"collected_by_name"> & { pass_ids: number[] }) =>
      client.post(`meal-teams/${teamId}/collect`, body),
    async recordDietary(passId: string, needs: { no_needs: true } | { note: string }, expected_version: number) {
      return readAnswer(DeskDietary, await client.post(`passes/${passId}/food-needs`, { ...needs, expected_version }));
    },
  };
}
export type DeskTransport = ReturnType<typeof deskTransport>;

/** All searches of a desk; writes read them again. */
export const passSearches = ({ path }: DeskTransport): string => `${path}/passes`;

export const deskLookupQuery = (transport: DeskTransport, kind: PassDeskKind, search: string) =>
  queryOptions({
    queryKey: [...keyOfPath(passSearches(transport)), { kind, search }],
    queryFn: ({ signal }) => transport.lookup(kind, search, signal),
    // Whoever wasn't found is looked for again once a colleague has added them.
    staleTime: 0,
    ...holdsSecret,
  });
