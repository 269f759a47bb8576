/*
 * Asks for the choices of a shareable link, has the caller make it, and then swaps the form for a
 * dialog with the address. The caller does the actual work in `onShare`, which receives the fixed
 * choices together with any fields of its own. The path it returns is kept only in this
 * component's state, so it is gone once the dialog is unmounted.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import type { LinkPage } from "@/kernel/link-pages";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { CheckboxField, SelectField } from "@/kit/form/fields";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { LIFETIMES } from "./link-lifetimes";
import { ShareLinkMadeNotice } from "./ShareLinkMadeNotice";

interface ShareChoices {
  /**
   * Starts as false and has no checkbox unless `contacts` is given, so without that `onShare` is
   * told to leave contacts out.
   */
  includeContacts: boolean;
  expiresInDays: number;
}

/**
 * `More` stands for the caller's own fields: `children` draws them, `more` holds their starting
 * values, and `onShare` gets them back. The fixed choices are spread after `more`, so they win if
 * a name occurs in both.
 */
interface ShareLinkDialogProps<More extends object> {
  kind: LinkPage;
  title: string;
  intro: string;
  submitLabel: string;
  /** Whoever may share phone numbers and emails is asked whether to. */
  contacts?: false | { label: string; hint?: string };
  /** How long the link works, unless another time is chosen. */
  days?: number;
  /** The values of the fields in `children`. */
  more?: More;
  children?: ReactNode;
  onShare: (choices: ShareChoices & More) => Promise<{ path: string | null }>;
  onClose: () => void;
}

/** Makes a link that works without an account, and then shows its address this once. */
export function ShareLinkDialog<More extends object>({
  kind,
  title,
  intro,
  submitLabel,
  contacts,
  days = 7,
  more,
  children,
  onShare,
  onClose,
}: ShareLinkDialogProps<More>) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "logistics" });
  // Undefined until a link is made; from then on the address is shown in place of the form. A
  // click outside or Escape doesn't close that view, as the address could be lost by accident.
  const [path, setPath] = useState<string>();
  if (path)
    return (
      <BaseModal
        isOpen
        size="sm"
        title={title}
        shouldCloseOnOverlayClick={false}
        shouldCloseOnEsc={false}
        onClose={onClose}
        actions={
          <Button variant="tertiary" onClick={onClose}>
            {t("done")}
          </Button>
        }
      >
        <ShareLinkMadeNotice kind={kind} path={path} />
      </BaseModal>
    );

  return (
    <FormDialog
      size="sm"
      title={title}
      submitLabel={submitLabel}
      draftName={false}
      isTrifle={() => true}
      initialValues={{ ...(more as More), includeContacts: false, expiresInDays: days }}
      onSubmit={async (choices, { keepEditing }) => {
        // A null path means there is no address to show. The handler then returns before
        // `keepEditing`, and the dialog ends as after any other submit.
        const made = await onShare(choices);
        if (!made.path) return;
        setPath(made.path);
        // The dialog stays to show the address.
        keepEditing();
      }}
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{intro}</p>
      {children}
      {contacts && <CheckboxField name="includeContacts" {...contacts} />}
      <DisclosurePanel title={t("links.moreOptions")}>
        <SelectField
          name="expiresInDays"
          label={t("links.worksFor")}
          options={LIFETIMES.map((count) => ({ value: count, label: t("links.forDays", { count }) }))}
        />
      </DisclosurePanel>
    </FormDialog>
  );
}
