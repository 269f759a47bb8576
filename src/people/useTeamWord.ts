import { useTranslation } from "react-i18next";

/** A shift's team in the reader's language, for who can't see the departments: a built-in one's name is its key. */
export function useTeamWord() {
  const { t } = useTranslation("eventShowDay");
  return (team: string) => team && t(`departmentNames.${team.toLowerCase()}`, team);
}
