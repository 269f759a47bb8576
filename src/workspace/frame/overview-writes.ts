import { apiClient } from "@/kernel/api/api-client";
import { readSaved, toSnakeCase } from "@/kernel/api/record";
import { patchQuery } from "@/kernel/cache/patch";
import { queryClient } from "@/kernel/cache/query-client";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { OpsweaveMe, OpsweaveOverview, overviewQuery } from "./overview";
import { useSectionLabels } from "../useSectionLabels";
import { useWorkspace } from "../useWorkspace";
import { isWorkspaceLive } from "../workspace-mode";

type Change = (held: OpsweaveOverview) => OpsweaveOverview;

/** They go one after the other, each with the version that the last one brought. */
let turn: Promise<unknown> = Promise.resolve();
let latest = 0;

/** Shows a change of the overview at once, and then what the server makes of it. A refusal puts the old one back. */
async function changeAtOnce(eventId: string, expected: Change, send: () => Promise<Change>): Promise<void> {
  const { queryKey } = overviewQuery(eventId);
  const held = queryClient.getQueryData(queryKey);
  // An answer on its way would bring the old one back.
  if (held) await queryClient.cancelQueries({ queryKey, exact: true });
  const own = ++latest;
  const show = (change: Change) => patchQuery<OpsweaveOverview>(queryKey, (now) => now && change(now));
  show(expected);
  if (!isWorkspaceLive) return;
  const sent = turn.then(send);
  turn = sent.catch(() => {});
  try {
    const answer = await sent;
    // What was chosen since stays in sight.
    if (own === latest) show(answer);
    else show((now) => ({ ...now, setup: { ...now.setup, version: answer(now).setup.version } }));
  } catch (failure) {
    if (held) show(() => held);
    void queryClient.invalidateQueries({ queryKey, exact: true });
    throw failure;
  }
}

interface SetupChange {
  onboardingStatus?: OpsweaveOverview["setup"]["onboardingStatus"];
  goals?: string[];
  showSections?: string[];
  hideSections?: string[];
}

async function saveOpsweaveSetup(
  eventId: string,
  change: SetupChange,
  attempt: Attempt,
): Promise<OpsweaveOverview | null> {
  // The goals are sent whole, and would undo what somebody else has ticked since.
  const held = change.goals && queryClient.getQueryData(overviewQuery(eventId).queryKey);
  const body = toSnakeCase({ ...change, expectedVersion: held?.setup.version });
  const answer = await apiClient.put(`event/${eventId}/workspace/setup`, body, attempt);
  const overview = readSaved(OpsweaveOverview, answer, undefined);
  return overview ?? queryClient.fetchQuery({ ...overviewQuery(eventId), staleTime: 0 });
}

const withSetup =
  ({ onboardingStatus, goals, showSections = [], hideSections = [] }: SetupChange): Change =>
  ({ setup, navigation, ...others }) => ({
    ...others,
    setup: {
      ...setup,
      // The first set-up stays open until the server has noted its end.
      onboardingStatus: (!isWorkspaceLive && onboardingStatus) || setup.onboardingStatus,
      goals: goals ?? setup.goals,
      shownSections: [...setup.shownSections, ...showSections],
    },
    navigation: {
      ...navigation,
      visible: [...navigation.visible, ...showSections].filter((key) => !hideSections.includes(key)),
    },
  });

/** Changes what all who work on the event see alike. */
export function useSaveSetup() {
  const { eventId } = useWorkspace();
  const { errorMessage } = useSectionLabels("eventOps");
  return useWrite({
    write: (change: SetupChange, attempt) =>
      changeAtOnce(eventId, withSetup(change), async () => {
        const overview = await saveOpsweaveSetup(eventId, change, attempt);
        return (held) => overview ?? held;
      }),
    failure: errorMessage,
  });
}

type ProfileChange = Partial<Pick<OpsweaveMe, "role" | "pinnedSections" | "welcomeDismissed">>;

const withProfile =
  (change: ProfileChange): Change =>
  ({ me, ...others }) => ({
    ...others,
    me: me && { ...me, ...change, yours: change.welcomeDismissed ? null : me.yours },
  });

/** Changes what the user has chosen for themselves in this event's workspace. */
export function useUpdateOpsweaveMe() {
  const { eventId } = useWorkspace();
  const { errorMessage } = useSectionLabels("eventOps");
  return useWrite({
    write: (change: ProfileChange, attempt) =>
      changeAtOnce(eventId, withProfile(change), async () => {
        const answer = await apiClient.put(`event/${eventId}/workspace/me`, toSnakeCase(change), attempt);
        return (held) => ({ ...held, me: readSaved(OpsweaveMe, answer, held.me) });
      }),
    failure: errorMessage,
  });
}
