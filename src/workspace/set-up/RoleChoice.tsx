/*
 * Shows one radio button for each profile role and hands the picked one to the caller, which keeps
 * the choice.
 */
import { useId } from "react";
import { useTranslation } from "react-i18next";
import { TwRadio } from "@/kit/inputs/TwRadio";
import type { OpsweaveMe } from "../frame/overview";
import { PROFILE_ROLES } from "../section-groups";

interface RoleChoiceProps {
  role: OpsweaveMe["role"];
  onChange: (role: OpsweaveMe["role"]) => void;
}

export function RoleChoice({ role, onChange }: RoleChoiceProps) {
  const { t } = useTranslation("eventOps", { keyPrefix: "roles" });
  // Radio buttons sharing a name exclude one another, so each instance needs a name of its own.
  const name = useId();
  return (
    <fieldset aria-label={t("title")} className="tw:flex tw:flex-col tw:items-start tw:gap-3">
      {PROFILE_ROLES.map((each) => (
        <TwRadio key={each} name={name} label={t(each)} checked={each === role} onChange={() => onChange(each)} />
      ))}
    </fieldset>
  );
}
