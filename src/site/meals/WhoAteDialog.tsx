/*
 * Shows the meals given on one day, for everyone or for one group, 25 to a page, and offers the
 * whole list as an export. The page on screen and the download use separate queries with the same
 * event, day and group. The download hands the ids of its result to the workspace export, along
 * with the filters. Each meal becomes one row, with its time worded for the event's timezone.
 */
import { useTranslation } from "react-i18next";
import { useCrewMealsLabels } from "@/desks/useCrewMealsLabels";
import { queryClient } from "@/kernel/cache/query-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { useInnerPages } from "@/kernel/lists/useInnerPages";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { Pagination } from "@/kit/table/Pagination";
import { useWorkspaceExport } from "@/workspace/list-export";
import { allMealsGivenQuery, mealsGivenQuery, type MealRedemption } from "./kitchen-summary";

interface WhoAteDialogProps {
  day: string;
  /** Only the people of this one. */
  group?: { key: string; label: string };
  onClose: () => void;
}

/** Each meal that was given on a day. */
export function WhoAteDialog({ day, group, onClose }: WhoAteDialogProps) {
  const { t } = useTranslation("eventDesk");
  const { dayLabel } = useCrewMealsLabels();
  const { id: eventId } = useOpenEvent();
  const { canExport, openExport } = useWorkspaceExport();
  // Without a group the key is undefined, and the request is for the whole day.
  const { query: meals, page, pageCount, setPage } = useInnerPages(mealsGivenQuery(eventId, day, group?.key), 25);
  // Empty until the first page arrives, which also keeps the download button hidden until then.
  const rows = meals.data?.rows ?? [];
  const names = { day: dayLabel(day), group: group?.label };
  // A caterer is paid by the whole day, not by one page of it.
  const download = useWrite({
    // A stale time of zero makes each press fetch again, so meals given since an earlier download
    // are in the list.
    write: () => queryClient.fetchQuery({ ...allMealsGivenQuery(eventId, day, group?.key), staleTime: 0 }),
    onSuccess(all) {
      const ids = all.map(({ id }) => id);
      // With no group the spread adds nothing, and the filters hold the day alone.
      openExport("meal_redemptions", ids, { day, ...(group && { group: group.key }) });
    },
  });
  return (
    <BaseModal
      isOpen
      size="md"
      title={group ? t("whoAte.titleGroup", names) : t("whoAte.title", names)}
      onClose={onClose}
      actions={
        <>
          {canExport && rows.length > 0 && (
            <Button
              variant="tertiary"
              startIcon={<Icon name="download" />}
              isLoading={download.isPending}
              onClick={() => download.start()}
            >
              {t("whoAte.download")}
            </Button>
          )}
          <Button variant="tertiary" onClick={onClose}>
            {t("actions.close")}
          </Button>
        </>
      }
    >
      <LoadState of={meals} isEmpty={() => !rows.length} empty={<Callout>{t("whoAte.empty")}</Callout>}>
        {() => (
          <div className="tw:flex tw:flex-col tw:gap-4">
            <RecordList>
              {rows.map((meal) => (
                <MealLine key={meal.id} meal={meal} />
              ))}
            </RecordList>
            {pageCount > 1 && <Pagination current={page} total={pageCount} onChange={setPage} />}
          </div>
        )}
      </LoadState>
    </BaseModal>
  );
}

function MealLine({ meal }: { meal: MealRedemption }) {
  const { t } = useTranslation("eventDesk");
  const { format } = useCrewMealsLabels();
  const { timezone } = useOpenEvent();
  const { personName, groupName, at, givenBy, override, reason } = meal;
  // An empty timezone is passed on as undefined, so the formatter gets no zone instead of an empty
  // string.
  const time = format.momentClock(at, { timeZone: timezone || undefined });
  // Missing parts drop out together with their separator: without a group or a giver, the line is
  // the time alone.
  const about = [groupName, time, givenBy && t("whoAte.givenBy", { name: givenBy })].filter(Boolean).join(" · ");
  // A reason is shown just for a meal beyond the allowance, even if another meal carries one.
  return (
    <RecordRow isStacked title={personName} notes={[about, override && reason && t("whoAte.reason", { reason })]}>
      {override && <Badge variant="pending" text={t("whoAte.beyond")} />}
    </RecordRow>
  );
}
