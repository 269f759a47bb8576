import { useTranslation } from "react-i18next";
import { Callout } from "@/kit/status/Callout";
import { asClock } from "../programming-items";
import { usePlans, type Plan } from "./same-time";

const whenAndWhere = ({ startAt, place }: Plan) => `${asClock(startAt).slice(0, 16)} ${place.trim()}`;

/** Whoever moves something reads that the people in it don't hear of it. */
export function MovedNotice({ plan }: { plan: Plan }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const saved = usePlans().find(({ key }) => key === plan.key);
  if (!saved?.people.length || whenAndWhere(saved) === whenAndWhere(plan)) return null;
  return <Callout role="status">{t("form.toTell")}</Callout>;
}
