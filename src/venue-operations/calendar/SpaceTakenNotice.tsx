import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Callout } from "@/kit/status/Callout";
import { useVenueWork } from "../work/venue-work";
import { calendarQuery, othersConfirmed, othersHeldFirst } from "./calendar-items";

interface SpaceTakenNoticeProps {
  spaceId: string | null;
  firstDay: string;
  lastDay: string;
  /** Who is to get the space. */
  name: string;
  eventId: string | null;
  /** The hold that their offer is made from. */
  holdId?: string | null;
}

/** Says for whom else the space is confirmed or held first on these days, before two are promised the same one. */
export function SpaceTakenNotice({ firstDay, lastDay, ...stay }: SpaceTakenNoticeProps) {
  const { t } = useTranslation("venueOps", { keyPrefix: "spaces" });
  const { and } = useFormat();
  const { data } = useQuery({
    ...calendarQuery(useVenueWork().brandId, firstDay, lastDay || firstDay),
    enabled: !!stay.spaceId && !!firstDay,
  });
  if (!data || !stay.spaceId) return null;
  const [taken, first] = [othersConfirmed(data, stay), othersHeldFirst(data, stay)];
  if (!taken.length && !first.length) return null;
  return (
    <Callout iconName="warning">
      {taken.length ? t("taken", { names: and(taken) }) : t("heldFirst", { names: and(first) })}
    </Callout>
  );
}
