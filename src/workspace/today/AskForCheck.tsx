/*
 * Posts a request for a scan, then polls the event's today query until the time of the last scan
 * differs from the one noted when the request succeeded. The button shows as loading from the
 * press until then, or until the polling gives up.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { AssistantMark } from "@/kit/icons/AssistantMark";
import { describeSectionFailure } from "../describe-failure";
import { todayRelativeTime } from "./relative-time";
import { pathOf, todayQuery } from "./today";

/** Has Orin look for problems now, and says when she last did. */
export function AskForCheck({ eventId }: { eventId: string }) {
  const { t, i18n } = useTranslation("eventOps", { keyPrefix: "header" });
  /** The check before the one that is awaited. */
  const [checkedBefore, setCheckedBefore] = useState<string | null>();
  const { data, hasTimedOut } = usePolledQuery(todayQuery(eventId), {
    // With 10:00 noted, polling goes on while the data says 10:00 and stops at 10:05. Undefined
    // means that no check is awaited, while null means one is awaited where none was known before,
    // so the two must stay distinct.
    isBusy: ({ lastScannedAt }) => lastScannedAt === checkedBefore,
  });
  const ask = useWrite({
    write: (_: void, attempt) => apiClient.post(`${pathOf(eventId)}/scan`, {}, attempt),
    onSuccess: () => setCheckedBefore(data?.lastScannedAt ?? null),
    failure: (failure) => describeSectionFailure("eventOps", failure),
  });
  // Covers the request and then the wait for its result. A timeout frees the button though no
  // newer check has shown up.
  const isChecking = ask.isPending || (!!data && !hasTimedOut && data.lastScannedAt === checkedBefore);
  const when = todayRelativeTime(data?.lastScannedAt ?? null, i18n.language);
  return (
    // On a phone it takes a line of its own, since it is higher than the title.
    <div className="tw:relative tw:flex tw:flex-col tw:gap-1 tw:max-md:w-[calc(100vw-2rem)] tw:max-md:items-start">
      <Button
        variant="tertiary"
        startIcon={<AssistantMark size={16} />}
        isLoading={isChecking}
        onClick={() => ask.start()}
      >
        {t(isChecking ? "scanning" : "scan")}
      </Button>
      <span className="tw:min-h-4 tw:text-xs tw:whitespace-nowrap tw:text-ink-faint tw:md:absolute tw:md:top-full tw:md:right-0 tw:md:mt-1">
        {data && (when ? t("lastChecked", { when }) : t("hourly"))}
      </span>
    </div>
  );
}
