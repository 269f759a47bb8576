import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useCrewMealsLabels } from "@/desks/useCrewMealsLabels";
import { PrintDialog } from "@/kit/print/PrintDialog";
import { buildKitchenDocument } from "./kitchen-document";
import type { KitchenSummary } from "./kitchen-summary";

interface KitchenSheetDialogProps {
  eventName: string;
  summary: KitchenSummary;
  onClose: () => void;
}

export function KitchenSheetDialog({ eventName, summary, onClose }: KitchenSheetDialogProps) {
  const { t } = useTranslation("eventDesk");
  const { format, dayLabel, needLabel } = useCrewMealsLabels();
  const [now] = useState(() => new Date().toISOString());
  const page = buildKitchenDocument(summary, {
    title: t("kitchen.title"),
    eventName,
    printedAt: t("kitchen.printedAt", { when: format.moment(now) }),
    day: t("kitchen.day"),
    expected: t("kitchen.expected"),
    waiting: t("kitchen.waiting"),
    served: t("kitchen.served"),
    beyond: t("kitchen.beyond"),
    needs: t("kitchen.needs"),
    noNeeds: t("kitchen.noNeeds"),
    group: t("kitchen.group"),
    allowance: t("kitchen.allowance"),
    noGroup: t("summary.groups.noGroup"),
    party: t("summary.party.title"),
    groupsOn: (day) => t("kitchen.groups", { day }),
    partyMeals: (count) => t("kitchen.partyMeals", { count }),
    dayLabel,
    needLabel,
  });
  return <PrintDialog title={t("kitchen.title")} page={page} onClose={onClose} />;
}
