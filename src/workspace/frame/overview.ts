import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { listOrNone, onlyTrue, textOr, textValues } from "@/kernel/api/fallback-fields";
import { isForbiddenError } from "@/kernel/api/http-errors";
import {
  dictionary,
  flag,
  number,
  oneOf,
  oneOrNull,
  optional,
  readAnswer,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import { PROFILE_ROLES } from "../section-groups";

const texts = listOrNone(text);
const profileRole = oneOrNull(...PROFILE_ROLES);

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

/** Null for whom the server keeps out of the workspace. */
export const overviewQuery = (eventId: string) => {
  const path = `event/${eventId}/workspace`;
  return queryOptions({
    queryKey: keyOfPath(path),
    async queryFn({ signal }) {
      try {
        return readAnswer(OpsweaveOverview, await apiClient.get(path, { signal }));
      } catch (failure) {
        if (isForbiddenError(failure)) return null;
        throw failure;
      }
    },
  });
};

export const prefetchOverview = (eventId: string): Promise<void> => queryClient.prefetchQuery(overviewQuery(eventId));
