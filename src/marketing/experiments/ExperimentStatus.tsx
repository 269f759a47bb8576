/*
 * Shows an experiment's status as a badge, worded by the experiments translations.
 */
import { StatusBadge } from "@/kit/badges/StatusBadge";
import type { Experiment } from "./experiment";

export const ExperimentStatus = ({ status }: Pick<Experiment, "status">) => (
  <StatusBadge status={status} texts="experiments:status" />
);
