import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { calendarQuery, eventsWithoutSpace, othersConfirmed, othersHeldFirst } from "./calendar-items";

interface SpaceTakenNoticeProps {
  brandId: string;
  spaceId: string | null;
  firstDay: string;
  lastDay: string;
  /** Who is to get the space. */
  name: string;
  eventId: string | null;
  /** The hold that their offer is made from. */
  holdId?: string | null;
  /** Whether it is being decided, so that events that still need a space are named, too. */
  isOpen?: boolean;
}

/** Says for whom else the space is confirmed or held first on these days, before two are promised the same one. */
export function SpaceTakenNotice({ brandId, firstDay, lastDay, isOpen, ...stay }: SpaceTakenNoticeProps) {
  const { t } = useTranslation("venueOps", { keyPrefix: "spaces" });
  const { and } = useFormat();
  const { data } = useQuery({
    ...calendarQuery(brandId, firstDay, lastDay || firstDay),
    enabled: !!stay.spaceId && !!firstDay,
    // A colleague may have given the space away, or have let it go, seconds ago.
    staleTime: 0,
  });
  if (!data || !stay.spaceId) return null;
  const [taken, first] = [othersConfirmed(data, stay), othersHeldFirst(data, stay)];
  const events = isOpen ? eventsWithoutSpace(data, stay) : [];
  const notice = sentences(
    taken.length > 0 && t("taken", { names: and(taken) }),
    !taken.length && first.length > 0 && t("heldFirst", { names: and(first) }),
    events.length > 0 && t("alsoOn", { names: and(events) }),
  );
  return notice && <Callout iconName="warning">{notice}</Callout>;
}
