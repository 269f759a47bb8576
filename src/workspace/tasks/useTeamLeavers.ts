import { useQuery } from "@tanstack/react-query";
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { noted } from "@/kit/values/sentences";
import { eventTeamQuery } from "../presence";
import type { EmTask, TaskPerson } from "../tasks";

/** Tells which of these people have left the event's team: nobody, while it isn't known who is on it. */
export function useTeamLeavers(people: readonly TaskPerson[] = []) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport.planner" });
  const { data, refetch } = useQuery(eventTeamQuery(useOpenEvent().id));
  const team = data?.members ?? [];
  const hasLeft = ({ customerId }: TaskPerson): boolean =>
    team.length > 0 && !!customerId && !team.some((member) => member.customerId === customerId);

  const missing = people.flatMap((person) => (hasLeft(person) ? person.customerId : [])).join(" ");
  useEffect(() => {
    // They may have joined since the team was read.
    if (missing) void refetch({ cancelRefetch: false });
  }, [missing, refetch]);

  return {
    hasLeft,
    /** The person's name, with a note where they have left. */
    nameOf: (person: TaskPerson): string =>
      person.customerName && hasLeft(person) ? noted(person.customerName, t("leftTheTeam")) : person.customerName,
  };
}

/** Who does a task, in words. */
export function useAssigneeNames({ assignees, taskAssignees = [] }: EmTask): string | undefined {
  const format = useFormat();
  const { nameOf } = useTeamLeavers(taskAssignees);
  return assignees && format.and(taskAssignees.flatMap((person) => nameOf(person) || []));
}
