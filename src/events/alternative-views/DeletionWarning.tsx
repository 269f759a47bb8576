import { useTranslation } from "react-i18next";
import { sentences } from "@/kit/values/sentences";
import { useOnlySoldHere } from "./useOnlySoldHere";

export function DeletionWarning({ eventId, viewId }: { eventId: string; viewId: string }) {
  const { t } = useTranslation("events", { keyPrefix: "alternativeView" });
  const onlySoldHere = useOnlySoldHere(eventId)(viewId);
  return sentences(t("deleteWarning"), onlySoldHere === "" ? t("eventStays") : onlySoldHere);
}
