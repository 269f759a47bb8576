import { useTranslation } from "react-i18next";
import { useCollection } from "@/workspace/useCollection";
import { organisations } from "./organisations";

/** For a field that needs an outside team. Archived ones are left out, unless they are `chosen` already. */
export function useOutsideTeamOptions(chosen: readonly string[] = []) {
  const { t } = useTranslation("eventOps");
  const { data, rows } = useCollection(organisations);
  const options = rows
    .filter(({ id, archived }) => !archived || chosen.includes(id))
    .map(({ id: value, name: label }) => ({ value, label }));
  return { options, hint: !!data && !options.length && t("common.noTeams") };
}
