import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import type { Experiment } from "./experiment";

const VARIANTS = { draft: "silver", running: "success", paused: "pending", completed: "orin" } as const;

export function ExperimentStatus({ status }: Pick<Experiment, "status">) {
  const { t } = useTranslation("experiments");
  return <Badge variant={VARIANTS[status]} text={t(`status.${status}`)} />;
}
