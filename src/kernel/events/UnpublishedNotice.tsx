import { useTranslation } from "react-i18next";
import { Callout } from "@/kit/status/Callout";
import { useIsUnpublished } from "./event-query";

/** For whoever is about to lead fans to the event's page. */
export function UnpublishedNotice({ eventId }: { eventId: string | number | null | undefined }) {
  const { t } = useTranslation();
  return useIsUnpublished(eventId) && <Callout iconName="warning">{t("common:eventUnpublished")}</Callout>;
}
