import { listOrNone, onlyTrue, textOr, textValues } from "@/kernel/api/fallback-fields";
import { dictionary, field, flag, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import { PROFILE_ROLES } from "../section-groups";

const texts = listOrNone(text);
const profileRole = field((role) => PROFILE_ROLES.find((known) => known === role) ?? null);

/** How one section stands. Its headline names a text of `eventOps`. */
const SectionTile = record({
  count: optional(number),
  total: optional(number),
  done: optional(number),
  needsAttention: number,
  headline: record({ key: textOr("tiles.generic.empty"), params: textValues }),
  suggestionId: optional(text),
  suggestionCount: number,
});

/** What the user has chosen for themselves in this event's workspace, and what waits for them there. */
export const OpsweaveMe = record({
  role: profileRole,
  suggestedRole: profileRole,
  /** They may change what all see alike. */
  runsEvent: flag,
  landingSection: optional(text),
  pinnedSections: texts,
  welcomeDismissed: flag,
  yours: optional(
    record({
      tasks: listOrNone(record({ id: text, title: text, dueDate: optional(text) })),
      taskCount: number,
      departments: texts,
      stages: texts,
    }),
  ),
});

/** What an event's workspace knows of the event, and how its team has arranged it. */
export const OpsweaveOverview = record({
  event: record({ verticals: texts }),
  setup: record({
    onboardingStatus: oneOf("not_started", "completed", "skipped"),
    goals: texts,
    shownSections: texts,
    hiddenSections: texts,
    version: number,
  }),
  navigation: record({
    groups: listOrNone(record({ sections: texts, current: onlyTrue })),
    visible: texts,
    withData: texts,
    /** The sections that each goal brings in. */
    goalMap: dictionary(texts),
    sections: dictionary(SectionTile),
  }),
  me: optional(OpsweaveMe),
});

export type SectionTile = Infer<typeof SectionTile>;
export type OpsweaveMe = Infer<typeof OpsweaveMe>;
export type OpsweaveOverview = Infer<typeof OpsweaveOverview>;

export const overviewQuery = (eventId: string) =>
  recordQuery({ path: `event/${eventId}/workspace`, of: OpsweaveOverview });

export const prefetchOverview = (eventId: string): Promise<void> => queryClient.prefetchQuery(overviewQuery(eventId));
