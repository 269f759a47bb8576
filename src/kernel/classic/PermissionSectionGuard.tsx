import { use, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Callout } from "@/kit/status/Callout";
import { ReadOnlySection } from "@/kit/layout/ReadOnlySection";
import { OpenEventContext } from "../events/useOpenEvent";
import { useAppSelector } from "../store/store";
import { getEventRolePermissions, type EventRolePermissions } from "../roles/event-permissions";
import { isStaffUser } from "../roles/roles";

interface Props {
  /** What the user's role on the open event must give; the platform's staff need none. */
  permission?: keyof EventRolePermissions;
  children: ReactNode;
}

/** Leaves a section of an event readable, with its controls disabled, for those who may not change it. */
export function PermissionSectionGuard({ permission = "isAdminOrOwner", children }: Props) {
  const { t } = useTranslation();
  const role = use(OpenEventContext)?.self?.role;
  const isAllowed = useAppSelector(({ auth }) => isStaffUser(auth.user)) || getEventRolePermissions(role)[permission];
  return (
    <>
      {!isAllowed && (
        <Callout iconName="lock" className="tw:mb-4">
          {t("sectionReadOnlyForRole")}
        </Callout>
      )}
      <ReadOnlySection disabled={!isAllowed}>{children}</ReadOnlySection>
    </>
  );
}
