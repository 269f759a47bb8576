/*
 * Shows the signed-in user in the sidebar's foot and opens a menu with settings, language, the
 * staff view and signing out. Signing out and leaving the staff view both pass through `askFirst`,
 * which looks for unsaved work before it runs the action. Language has a dialog of its own, whose
 * open state is kept here.
 */
import { Languages, LogOut } from "lucide-react";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { changeLanguage } from "@/i18n/config";
import { SUPPORTED_LANGUAGES } from "@/i18n/languages";
import { unsavedTabs } from "@/kit/browser/useHeldTab";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Icon } from "@/kit/icons/Icon";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { Menu, MenuEntry } from "@/kit/actions/Menu";
import { LOGOUT } from "../../session/session-actions";
import { useStaffView } from "../../session/staff-view";
import { useAppDispatch, useAppSelector } from "../../store/store";

/** Who is signed in, with their settings, language and the way out. */
export function AccountMenu({ collapsed }: { collapsed: boolean }) {
  const { t } = useTranslation(["common", "nav"]);
  // The staff entry depends on this user's `ksStaff`. It must stay in the menu while `viewAsUser`
  // is on, since it is also the way back.
  const user = useAppSelector((state) => state.auth.realUser);
  const { viewAsUser, setViewAsUser } = useStaffView(user);
  const [isChoosingLanguage, setIsChoosingLanguage] = useState(false);
  const dispatch = useAppDispatch();
  const navigate = useNavigate();
  const { confirm, dialog } = useConfirm();
  // Stands below the hooks, because React needs the same hooks in the same order on every render.
  if (!user) return null;

  /** For what ends the forms of every tab. */
  async function askFirst(confirmLabel: string, goOn: () => unknown): Promise<void> {
    // An empty list means nothing is unsaved, and the action then runs without a question.
    // Otherwise the dialog lists the tabs: with "A" and "B" the message is followed by "• A" and
    // "• B", each on its own line.
    const tabs = await unsavedTabs();
    const isAgreed =
      !tabs.length ||
      (await confirm({
        title: t("unsavedChangesTitle"),
        message: [t("unsavedChangesMessage"), ...tabs].join("\n• "),
        confirmLabel,
        cancelLabel: t("stay"),
        tone: "danger",
      }));
    // Declining leaves everything as it is, since `goOn` is the only thing here that acts.
    if (isAgreed) await goOn();
  }

  // With an empty last name the trim removes the trailing space; with both names empty the e-mail
  // address stands in.
  const name = `${user.firstName} ${user.lastName}`.trim() || user.email;
  // Collapsed, the button holds just a hidden avatar, so its name comes from `aria-label`. At full
  // width the screen-reader text, with an empty `name`, is followed by the visible name and
  // address, so the name isn't read twice.
  const trigger = (
    <button
      type="button"
      aria-label={collapsed ? t("nav:accountMenu", { name }) : undefined}
      data-thin-label={collapsed ? name : undefined}
      className="menu-row account-row"
    >
      <InlineAvatar name={name} imageUrl={user.imageURL} size={30} tone="ghost" ariaHidden />
      {!collapsed && (
        <>
          <span className="tw:sr-only">{t("nav:accountMenu", { name: "" })}</span>
          <span className="tw:grid tw:min-w-0 tw:grow tw:text-left">
            <span className="tw:truncate tw:text-sm tw:text-ink">{name}</span>
            <span className="tw:truncate tw:text-xs tw:font-normal tw:text-ink-faint">{user.email}</span>
          </span>
          <Icon name="sorting-arrows" size={14} />
        </>
      )}
    </button>
  );
  // Restoring the staff view goes ahead without a question; only the switch to the regular view
  // asks. Both dialogs are placed beside the menu and not within it, so they don't depend on its
  // staying open.
  return (
    <>
      <Menu trigger={trigger} placement="top-start" className="tw:min-w-55">
        <MenuEntry startIcon={<Icon name="settings" />} onClick={() => void navigate("/account")}>
          {t("documentTitles.account_settings")}
        </MenuEntry>
        <MenuEntry
          startIcon={<Languages aria-hidden size={16} strokeWidth={1.75} />}
          onClick={() => setIsChoosingLanguage(true)}
        >
          {t("language")}
        </MenuEntry>
        {user.ksStaff && (
          <MenuEntry
            data-confirms
            startIcon={<Icon name="security" />}
            onClick={() =>
              viewAsUser ? setViewAsUser(false) : void askFirst(t("nav:viewAsRegularUser"), () => setViewAsUser(true))
            }
          >
            {t(viewAsUser ? "nav:restoreStaffView" : "nav:viewAsRegularUser")}
          </MenuEntry>
        )}
        <hr className="tw:-mx-1 tw:my-1 tw:border-line" />
        <MenuEntry
          data-confirms
          startIcon={<LogOut aria-hidden size={16} strokeWidth={1.75} />}
          onClick={() => void askFirst(t("logout"), () => dispatch(LOGOUT()))}
        >
          {t("logout")}
        </MenuEntry>
      </Menu>
      {dialog}
      <LanguageDialog isOpen={isChoosingLanguage} onClose={() => setIsChoosingLanguage(false)} />
    </>
  );
}

/**
 * Offers each supported language as a button and closes once `changeLanguage` has finished, not at
 * the click. The button whose code equals `i18n.language` is marked as pressed. For the others `||
 * undefined` drops `data-autofocus` altogether, because React would write a false data attribute
 * out as the text "false".
 */
function LanguageDialog({ isOpen, onClose }: { isOpen: boolean; onClose: () => void }) {
  const { t, i18n } = useTranslation();
  return (
    <BaseModal size="sm" destroyOnClose isOpen={isOpen} onClose={onClose} title={t("language")}>
      <div className="tw:grid tw:grid-cols-2 tw:gap-1.5">
        {SUPPORTED_LANGUAGES.map(({ code, label, flag }) => (
          <button
            key={code}
            type="button"
            lang={code}
            aria-pressed={code === i18n.language}
            data-autofocus={code === i18n.language || undefined}
            onClick={() => void changeLanguage(code).then(onClose)}
            className="tw:flex tw:min-h-10 tw:items-center tw:gap-2.5 tw:rounded-control tw:px-3 tw:text-left tw:-outline-offset-2 tw:hover:bg-hover tw:aria-pressed:bg-accent-soft tw:aria-pressed:font-medium tw:aria-pressed:text-accent-strong"
          >
            <span aria-hidden>{flag}</span>
            {label}
          </button>
        ))}
      </div>
    </BaseModal>
  );
}
