/*
 * Collects a connection in two steps and hands both answers to `onConnect` together. The first
 * step picks a mode from tiles, the second is a form for what the account represents.
 * `isModeSettled` decides which of the two is rendered, and nothing leaves the component before
 * the form is submitted.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { SelectableTile } from "@/kit/inputs/SelectableTile";
import type { SocialAccount } from "./social-accounts";
import type { AccountUpdate } from "./account-service";
import { RepresentsField, toScope, type Represented } from "./RepresentsField";

/**
 * The tiles appear in this order. Each mode needs a title, a description and a network name under
 * `connect.modes`.
 */
const MODES = ["instagram_direct", "facebook_linked", "facebook_page", "tiktok_business"] as const;
/**
 * Taken from the account's own type, so an entry in `MODES` that no account can have fails to
 * compile at `setMode`.
 */
type ConnectionMode = SocialAccount["connectionMode"];

interface ConnectOptionCardProps {
  title: string;
  description: string;
  /**
   * Without it the title stands alone.
   */
  badge?: string;
  selected: boolean;
  onSelect: () => void;
}

/**
 * Keeps no state: the modal holds the chosen mode and tells each tile whether it is selected.
 */
function ConnectOptionCard({ title, description, badge, selected, onSelect }: ConnectOptionCardProps) {
  return (
    <SelectableTile selected={selected} onClick={onSelect}>
      <span className="tw:flex tw:min-w-0 tw:flex-col tw:gap-1">
        <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:font-medium">
          {title}
          {badge && <Badge size="small" variant="orin" text={badge} />}
        </span>
        <span className="tw:text-sm tw:text-ink-soft">{description}</span>
      </span>
    </SelectableTile>
  );
}

interface ConnectAccountModalProps {
  brandId: string;
  /**
   * `scope` has been through `toScope` already, so it has the shape of an account update rather
   * than of the form.
   */
  onConnect: (request: { mode: string; scope: AccountUpdate }) => void;
  onClose: () => void;
}

/** Asks which network and what the account will stand for; the network then asks for its own consent. */
export function ConnectAccountModal({ brandId, onConnect, onClose }: ConnectAccountModalProps) {
  const { t } = useTranslation("socialAccounts", { keyPrefix: "connect" });
  const { t: common } = useTranslation();
  // The default is the mode that carries the recommended badge below; the two are set separately
  // and have to be changed together. Having a default also means that the next step can be taken
  // at once.
  const [mode, setMode] = useState<ConnectionMode>("facebook_linked");
  const [isModeSettled, setModeSettled] = useState(false);
  // Starts with the whole brand, which needs no id.
  const initialValues: Represented = { scopeType: "brand", eventId: "", venueId: "", seriesId: "" };

  // Going back unmounts this form, so what was chosen in it starts over from `initialValues`. The
  // mode survives, as it lives in this component.
  if (isModeSettled)
    return (
      <FormDialog
        title={t("title")}
        initialValues={initialValues}
        draftName={false}
        submitLabel={t("continue", { network: t(`modes.${mode}.network`) })}
        actions={
          <Button variant="tertiary" onClick={() => setModeSettled(false)}>
            {t("back")}
          </Button>
        }
        onSubmit={(represented) => onConnect({ mode, scope: toScope(represented) })}
        onClose={onClose}
      >
        <RepresentsField brandId={brandId} />
      </FormDialog>
    );
  return (
    <BaseModal
      isOpen
      title={t("title")}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {common("cancel")}
          </Button>
          <Button onClick={() => setModeSettled(true)}>{t("next")}</Button>
        </>
      }
    >
      <fieldset aria-label={t("networkStep")} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-2">
        {MODES.map((each) => (
          <ConnectOptionCard
            key={each}
            title={t(`modes.${each}.title`)}
            description={t(`modes.${each}.description`)}
            badge={each === "facebook_linked" ? t("recommended") : undefined}
            selected={each === mode}
            onSelect={() => setMode(each)}
          />
        ))}
      </fieldset>
    </BaseModal>
  );
}
