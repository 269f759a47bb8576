/*
 * Asks a signed-in user whose address isn't the invited one how to go on. One list of actions and
 * one handler serve both the dialog and the buttons left on the page after it closes, so the two
 * can't drift apart. Signing out and joining belong to the parent, which also reports their
 * progress; the only state here is whether the dialog is open.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { ActionModal, type ModalAction } from "@/kit/dialogs/ActionModal";
import { AuthNotice } from "../AuthNotice";
import { AuthButton } from "../AuthForm";

interface OtherAccountChoiceProps {
  /** Only the invited address may accept. */
  isRestricted: boolean;
  invitationEmail: string | undefined;
  currentEmail: string;
  isSigningOut: boolean;
  isJoining: boolean;
  onSwitch: () => void;
  onJoin: () => void;
}

/** Somebody other than the invited person is signed in. A dialog asks; once closed, the page keeps the choices. */
export function OtherAccountChoice(props: OtherAccountChoiceProps) {
  const { isRestricted, invitationEmail, currentEmail, isSigningOut, isJoining, onSwitch, onJoin } = props;
  const { t } = useTranslation("auth");
  // Starts open and is only ever set to false, so a closed dialog comes back only when the
  // component is mounted again.
  const [isOpen, setIsOpen] = useState(true);
  const text = (key: string) => t(`confirmInvitationPage.${key}`, { invitationEmail, currentEmail });

  const lines = isRestricted ? ["accessRestrictedInfo", "accessRestrictedHint"] : ["mismatchInfo", "mismatchConfirm"];
  const content = lines.map((key) => <p key={key}>{text(key)}</p>);
  // Shared by both lists, which add only the variant: signing out is the main action when it's the
  // sole way on, and the lesser one when joining with this account is allowed.
  const logout = { value: "logout", label: text("switchAccount"), loading: isSigningOut };
  const actions: ModalAction[] = isRestricted
    ? [
        { value: "cancel", label: t("common:cancel"), variant: "tertiary", disabled: isSigningOut },
        { ...logout, variant: "primary" },
      ]
    : [
        { ...logout, variant: "tertiary" },
        {
          value: "yes",
          label: text("joinWithThisAccount"),
          variant: "primary",
          disabled: isSigningOut,
          loading: isJoining,
        },
      ];

  // Signing out leaves the dialog open, so its button can show the progress. Other actions close
  // it first; after "yes" the joining progress shows on the page's own button.
  function act(action: string): void {
    if (action === "logout") return onSwitch();
    setIsOpen(false);
    if (action === "yes") onJoin();
  }

  if (isOpen)
    return (
      <ActionModal
        isOpen
        size="sm"
        header={isRestricted ? text("accessRestrictedHeader") : t("common:warning")}
        content={<div className="tw:flex tw:flex-col tw:gap-2">{content}</div>}
        actions={actions}
        onAction={act}
        onClose={() => setIsOpen(false)}
      />
    );
  // Cancel only closes the dialog, so it has no use here. Reversing puts the main action first:
  // "logout", "yes" becomes "yes", "logout". A restricted invitation leaves the single sign-out
  // button.
  return (
    <>
      <AuthNotice iconName="warning">{content}</AuthNotice>
      {actions
        .filter(({ value }) => value !== "cancel")
        .toReversed()
        .map(({ value, label, variant, loading, disabled }) => (
          <AuthButton key={value} variant={variant} isLoading={loading} disabled={disabled} onClick={() => act(value)}>
            {label}
          </AuthButton>
        ))}
    </>
  );
}
