import { useTranslation } from "react-i18next";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import type { Experiment } from "./experiment";

export function ExperimentStatus({ status }: Pick<Experiment, "status">) {
  const { t } = useTranslation("experiments");
  return <StatusBadge status={status} text={t(`status.${status}`)} />;
}
