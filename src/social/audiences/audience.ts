/*
 * Translates audiences between three shapes: the server's record, a typed definition and the texts
 * and choices of a form. Reading goes from server to definition to form values, and saving goes
 * back the same way. Groups and rules that aren't set are left out at each step, so an empty
 * definition is an empty object. The raw definition is kept beside the typed one, and
 * `changedDefinition` lays the form's changes over it, so that rules unknown here survive an edit.
 */
import { readList, readRecord, toFiniteNumber } from "@/kernel/api/loose-values";
import { field, number, oneOf, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";
import { isInfluencerTier, type InfluencerTier } from "../graph/friend-groups";

/**
 * The one list of statuses: the type, the reader below and the table's labels all draw on it.
 */
export const AUDIENCE_STATUSES = ["draft", "building", "ready", "failed"] as const;
export type AudienceStatus = (typeof AUDIENCE_STATUSES)[number];

/** Who belongs to an audience. Only what is set is there. */
interface AudienceDefinition {
  engagement?: {
    minComments?: number;
    /** The networks' own ids. */
    commentedMediaExternalIds?: string[];
    inFriendGroupId?: number;
    influencerTier?: InfluencerTier;
    dmEngaged?: true;
  };
  /** Nothing goes with `noPurchase`. */
  purchase?: {
    noPurchase?: true;
    hasPurchasedEventId?: number;
    /** In the main unit of the brand's currency. */
    minTotalSpend?: number;
  };
}

type Group = Record<string, unknown>;

/** Without what isn't set; undefined where nothing is left. */
function whole<Of extends Group>(group: Of): Of | undefined {
  // Only undefined counts as not set. Zero, false and null would stay, so callers turn what should
  // vanish into undefined first.
  const set = Object.entries(group).filter(([, value]) => value !== undefined);
  return set.length ? (Object.fromEntries(set) as Of) : undefined;
}

/**
 * A group that is undefined is left out as well, and without both groups the result is an empty
 * object and not undefined.
 */
const withGroups = (engagement: Group | undefined, purchase: Group | undefined) =>
  whole({ engagement, purchase }) ?? {};

/**
 * Takes whatever the server sent without failing: a value of the wrong kind is treated as not set.
 * Rules that aren't named here are lost in this shape, which is why the raw definition is kept
 * too.
 */
function readAudienceDefinition(value: unknown): AudienceDefinition {
  const { engagement, purchase } = readRecord(value);
  const [engaged, bought] = [readRecord(engagement), readRecord(purchase)];
  // `whole` drops undefined but not null, so a number that can't be read has to become undefined.
  const count = (given: unknown) => toFiniteNumber(given) ?? undefined;
  // Ids may come as numbers or texts and end up as texts: [12, "34", null] gives ["12", "34"].
  const posts = readList(engaged.commented_media_external_ids).flatMap((id) =>
    typeof id === "string" || typeof id === "number" ? (String(id) ? [String(id)] : []) : [],
  );
  // If `no_purchase` is set, the other purchase rules are not read at all, so the typed definition
  // can't hold both.
  return withGroups(
    whole({
      minComments: count(engaged.min_comments),
      commentedMediaExternalIds: posts.length ? posts : undefined,
      inFriendGroupId: count(engaged.in_friend_group_id),
      influencerTier: isInfluencerTier(engaged.influencer_tier) ? engaged.influencer_tier : undefined,
      dmEngaged: engaged.dm_engaged ? true : undefined,
    }),
    bought.no_purchase
      ? { noPurchase: true }
      : whole({
          hasPurchasedEventId: count(bought.has_purchased_event_id),
          minTotalSpend: count(bought.min_total_spend),
        }),
  );
}

/**
 * The way back from `readAudienceDefinition`, in the server's spelling: { purchase: {
 * minTotalSpend: 20 } } becomes { purchase: { min_total_spend: 20 } }. A rule added to one of the
 * two has to be added to the other.
 */
export function audienceDefinitionBody({ engagement, purchase }: AudienceDefinition) {
  return withGroups(
    whole({
      min_comments: engagement?.minComments,
      commented_media_external_ids: engagement?.commentedMediaExternalIds,
      in_friend_group_id: engagement?.inFriendGroupId,
      influencer_tier: engagement?.influencerTier,
      dm_engaged: engagement?.dmEngaged || undefined,
    }),
    purchase?.noPurchase
      ? { no_purchase: true }
      : whole({
          has_purchased_event_id: purchase?.hasPurchasedEventId,
          min_total_spend: purchase?.minTotalSpend,
        }),
  ) as Partial<Record<"engagement" | "purchase", Group>>;
}

const Sent = record({
  id: number,
  brandId: number,
  platform: field((value) => (typeof value === "string" ? value : "instagram")),
  name: text,
  definition: field(readAudienceDefinition),
  status: oneOf(...AUDIENCE_STATUSES),
  size: number,
  lastBuiltAt: optional(text),
  mailingListId: optional(number),
  createdByCustomerId: optional(number),
  createdAt: text,
  updatedAt: text,
});

/** A group of a brand's fans on one network, found by rules. */
export const SocialAudience = field((value) => ({
  ...parse(Sent, value),
  /** With the rules that this page doesn't know, which a change must leave alone. */
  sentDefinition: readRecord(readRecord(value).definition),
}));
/**
 * Shares its name with the reader above, so one import serves both as value and as type.
 */
export type SocialAudience = Infer<typeof SocialAudience>;

export const audiencesPath = (brandId: string) => `brand/${brandId}/social/audiences`;
export const audiencesQuery = (brandId: string) => pagedQuery({ path: audiencesPath(brandId), of: SocialAudience });

/**
 * Counts only the rows that are passed in, and adds sizes without looking for overlaps: audiences
 * of 120 and 80 give 200 members even if some fans are in both.
 */
export const audienceTotals = (rows: readonly SocialAudience[]) => ({
  ready: rows.filter(({ status }) => status === "ready").length,
  members: rows.reduce((total, { size }) => total + size, 0),
});

/**
 * Numbers are kept as the typed text, so that a wrong entry stays visible and can be reported.
 * Choices of a group or event are null when nothing is picked.
 */
export interface AudienceFormValues {
  name: string;
  minComments: string;
  commentedMediaExternalIds: string[];
  influencerTier: InfluencerTier | "";
  dmEngaged: boolean;
  inFriendGroupId: number | null;
  hasPurchasedEventId: number | null;
  minTotalSpend: string;
  noPurchase: boolean;
}

/**
 * Rules that aren't set become the field's empty value. The post ids are copied, so the form
 * doesn't share its array with the loaded audience.
 */
export function audienceToFormValues({
  name,
  definition,
}: Pick<SocialAudience, "name" | "definition">): AudienceFormValues {
  const { engagement = {}, purchase = {} } = definition;
  return {
    name,
    minComments: String(engagement.minComments ?? ""),
    commentedMediaExternalIds: [...(engagement.commentedMediaExternalIds ?? [])],
    influencerTier: engagement.influencerTier ?? "",
    dmEngaged: !!engagement.dmEngaged,
    inFriendGroupId: engagement.inFriendGroupId ?? null,
    hasPurchasedEventId: purchase.hasPurchasedEventId ?? null,
    minTotalSpend: String(purchase.minTotalSpend ?? ""),
    noPurchase: !!purchase.noPurchase,
  };
}

/** Undefined for an empty text, and where the number isn't one that `isFit` takes. */
function typedNumber(typed: string, isFit: (value: number) => boolean): number | undefined {
  const value = toFiniteNumber(typed);
  return value !== null && isFit(value) ? value : undefined;
}
/**
 * At least 1 comment is needed, so a typed 0 gives undefined, as does text that is no number.
 */
const commentsIn = ({ minComments }: AudienceFormValues) => typedNumber(minComments, (count) => count >= 1);
/**
 * Must be above zero, but unlike the comments it may be less than 1, such as 0.5.
 */
const spendIn = ({ minTotalSpend }: AudienceFormValues) => typedNumber(minTotalSpend, (amount) => amount > 0);

/**
 * Numbers that don't fit are left out in silence, and so are an event and a spend beside
 * `noPurchase`. `validateAudienceForm` has to report both cases before this result is saved.
 */
export function formValuesToAudienceDefinition(values: AudienceFormValues): AudienceDefinition {
  const { commentedMediaExternalIds: posts, influencerTier, dmEngaged } = values;
  return withGroups(
    whole({
      minComments: commentsIn(values),
      commentedMediaExternalIds: posts.length ? posts : undefined,
      influencerTier: influencerTier || undefined,
      dmEngaged: dmEngaged || undefined,
      inFriendGroupId: values.inFriendGroupId ?? undefined,
    }),
    values.noPurchase
      ? { noPurchase: true }
      : whole({ hasPurchasedEventId: values.hasPurchasedEventId ?? undefined, minTotalSpend: spendIn(values) }),
  );
}

/**
 * The highest number of posts that one audience may name. Exactly 50 pass, 51 are refused.
 */
export const MOST_POSTS = 50;

type AudienceError =
  | "nameRequired"
  | "minCommentsInvalid"
  | "tooManyPosts"
  | "minSpendInvalid"
  | "noPurchaseConflict"
  | "atLeastOneRule";

export function validateAudienceForm(values: AudienceFormValues): Partial<Record<string, AudienceError>> {
  const { name, minComments, commentedMediaExternalIds: posts, minTotalSpend, noPurchase } = values;
  const hasComments = !!minComments.trim();
  const hasSpend = !!minTotalSpend.trim();
  const hasPurchase = hasSpend || values.hasPurchasedEventId !== null;
  // A typed but wrong number counts as set, although the definition lacks it. So "abc" as the only
  // entry brings the error for its own field and not the one for missing rules as well.
  const isAnySet =
    hasComments || hasPurchase || noPurchase || Object.keys(formValuesToAudienceDefinition(values)).length > 0;
  // Each field has one line, as the result holds one error per field. The conflict has to be named
  // because the conversion would drop the event or spend without telling the user.
  const problems: [field: string, error: AudienceError, isWrong: boolean][] = [
    ["name", "nameRequired", !name.trim()],
    ["minComments", "minCommentsInvalid", hasComments && commentsIn(values) === undefined],
    ["commentedMediaExternalIds", "tooManyPosts", posts.length > MOST_POSTS],
    ["minTotalSpend", "minSpendInvalid", hasSpend && spendIn(values) === undefined],
    ["noPurchase", "noPurchaseConflict", noPurchase && hasPurchase],
    ["rules", "atLeastOneRule", !isAnySet],
  ];
  return Object.fromEntries(problems.flatMap(([name_, error, isWrong]) => (isWrong ? [[name_, error]] : [])));
}

/** The definition as the server sent it, with only those rules changed that differ between the two forms. */
export function changedDefinition(
  sent: Record<string, unknown>,
  saved: AudienceFormValues,
  values: AudienceFormValues,
): Record<string, unknown> | undefined {
  // Both forms take the same way to the server's shape, so what counts is the resulting rules and
  // not how a number was typed.
  const [before, after] = [saved, values].map((each) => audienceDefinitionBody(formValuesToAudienceDefinition(each)));
  // Comparing as text works because both sides are built with their keys in the same order. The
  // order of the posts counts as a change.
  if (JSON.stringify(before) === JSON.stringify(after)) return undefined;
  const groups = (["engagement", "purchase"] as const).map((name) => {
    const [old, next] = [before?.[name] ?? {}, after?.[name] ?? {}];
    // The keys of both sides are needed: a rule that was removed is only in `old`, an added one
    // only in `next`.
    const changed = Object.keys({ ...old, ...next }).filter(
      (rule) => JSON.stringify(old[rule]) !== JSON.stringify(next[rule]),
    );
    // Changed rules go over the sent ones and the rest stays. If { min_comments: 3, other: 1 } was
    // sent and the form now says 5, the group becomes { min_comments: 5, other: 1 }. If the field
    // was emptied, the rule is undefined here and `whole` removes it, which leaves { other: 1 }.
    const group = { ...readRecord(sent[name]), ...Object.fromEntries(changed.map((rule) => [rule, next[rule]])) };
    return [name, whole(group)] as const;
  });
  // Groups that this form doesn't know stay, and a group without rules is dropped. If nothing is
  // left the result is an empty object, since undefined already means that nothing changed.
  return whole({ ...sent, ...Object.fromEntries(groups) }) ?? {};
}
