/*
 * Sums up one act's allowances from a single query: the limited items with a badge where they are
 * exceeded, the size of the party, and the number of open requests. Until data arrives there is
 * just a note, either that it is loading or that it failed.
 */
import { useQuery } from "@tanstack/react-query";
import { Badge } from "@/kit/badges/Badge";
import { RecordRow } from "@/kit/display/RecordList";
import { allowancesQuery } from "../advancing";
import { HubCard, HubNote } from "../HubCard";
import { useAdvancePlanLabels } from "../useAdvancePlanLabels";

interface AllowancesHubCardProps {
  eventId: string;
  advanceId: string;
  onOpen?: () => void;
}

/** How much of what an act may have is used, and whether it asks for more. */
export function AllowancesHubCard({ eventId, advanceId, onOpen }: AllowancesHubCardProps) {
  const { t, kindLabel, allowanceLine } = useAdvancePlanLabels();
  const { data, isError } = useQuery(allowancesQuery(eventId, advanceId));
  // Null means that no limit is set, so such items are hidden, while a quantity of 0 is a limit
  // and stays. Without data the list is empty, but the note that none are set also checks for
  // data, so it doesn't show during loading.
  const limited = data?.items.filter(({ quantity }) => quantity !== null) ?? [];
  // Only requests still pending count: of one pending and two with another status, 1 is shown. At
  // 0 the note is left out.
  const waiting = data?.requests.filter(({ status }) => status === "pending").length ?? 0;
  return (
    <HubCard title={t("allowances.title")} icon="ticket" onOpen={onOpen} data-walkthrough="em-advance-plan-hub">
      {!data && <HubNote>{t(isError ? "allowances.loadFailed" : "allowances.loading")}</HubNote>}
      {data && !limited.length && <HubNote>{t("allowances.noneSet")}</HubNote>}
      {limited.map((item) => (
        <RecordRow key={item.kind} title={kindLabel(item.kind)} notes={allowanceLine(item)}>
          {item.over && <Badge size="small" variant="pending" text={t("allowances.overBadge")} />}
        </RecordRow>
      ))}
      {!!data?.party.people && (
        <HubNote>
          {t("party.summary", { count: data.party.people, staying: data.party.staying, rooms: data.party.rooms })}
        </HubNote>
      )}
      {waiting > 0 && <HubNote>{t("asks.waiting", { count: waiting })}</HubNote>}
    </HubCard>
  );
}
