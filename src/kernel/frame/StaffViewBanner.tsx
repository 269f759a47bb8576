/*
 * Shows a floating banner with a button that ends the regular-user view. The flag and its setter
 * both come from the staff-view hook, so the banner keeps no state of its own.
 */
import { useTranslation } from "react-i18next";
import { Icon } from "@/kit/icons/Icon";
import type { SessionUser } from "../session/session-user";
import { useStaffView } from "../session/staff-view";

/** Reminds a staff member who sees the dashboard as a regular user of the way back. `user` is the real one. */
export function StaffViewBanner({ user }: { user: SessionUser }) {
  const { t } = useTranslation("nav");
  const { viewAsUser, setViewAsUser } = useStaffView(user);
  // The frame passes the real user without asking whether they are staff, so that is checked here.
  // The check must stay below the hooks, which have to run on every render.
  if (!user.ksStaff || !viewAsUser) return null;
  return (
    <output
      title={t("viewAsRegularUserHint")}
      className="staff-view-banner tw:fixed tw:inset-x-4 tw:bottom-4 tw:z-(--z-toast) tw:mx-auto tw:flex tw:w-fit tw:max-w-[calc(100vw-32px)] tw:items-center tw:gap-2 tw:rounded-full tw:bg-ink tw:px-4 tw:py-2 tw:text-sm tw:text-white tw:shadow-floating"
    >
      <Icon name="security" size={16} />
      <span className="tw:truncate">{t("viewingAsRegularUser")}</span>
      <button
        type="button"
        className="tw:shrink-0 tw:rounded-tag tw:font-medium tw:underline tw:outline-white"
        onClick={() => setViewAsUser(false)}
      >
        {t("restoreStaffView")}
      </button>
    </output>
  );
}
