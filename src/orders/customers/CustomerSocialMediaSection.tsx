/*
 * Shows a customer's social media links and lets the user add, edit and delete them. A single
 * draft drives the form dialog: setting it opens the dialog, clearing it closes it, and an id in
 * it turns adding into editing. Saving and deleting both refresh the path the list is read from,
 * so the rows change through the query and not through local state. Deleting asks for confirmation
 * first.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { asListed } from "@/kernel/form/as-listed";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { Spinner } from "@/kit/status/Spinner";
import { readWebAddress } from "@/kit/values/web-address";
import { deleteSocialMediaLink, saveSocialMediaLink, socialMediaPath, socialMediaQuery } from "./customer-details";
import type { CustomerRef, SocialMediaDraft, SocialMediaLink } from "./customer-details";

/**
 * Turns a listed link into the form's fields. The link's id goes along as customerPropertyId,
 * which is what marks a draft as an edit.
 */
const draftOf = ({ id, socialMedia, url }: SocialMediaLink) => ({ customerPropertyId: id, name: socialMedia, url });

export function CustomerSocialMediaSection(of: CustomerRef) {
  const { t } = useTranslation("customers", { keyPrefix: "socialMedia" });
  const { t: common } = useTranslation();
  const links = useQuery(socialMediaQuery(of));
  // Undefined while the dialog is closed. A draft without customerPropertyId adds a link; one with
  // it edits that link.
  const [draft, setDraft] = useState<SocialMediaDraft>();
  // Shared by both writes, so an added, changed or deleted link reaches the list in the same way.
  const refreshes = { path: socialMediaPath(of.customerId) };
  const save = useWrite({
    write: (values: SocialMediaDraft, attempt) => saveSocialMediaLink(of, values, attempt),
    refreshes,
    // Chosen from the submitted values and not from the draft state, so the message fits what was
    // saved even if the dialog has closed by then.
    success: (_, values) => t(values.customerPropertyId ? "successUpdated" : "successAdded"),
  });
  // The confirmation is part of the write, so the menu entry calls start without asking anything
  // itself. The dialog this hook returns has to be rendered, as it is at the end of the card.
  const remove = useWrite({
    write: (link: SocialMediaLink) => deleteSocialMediaLink(of, link.id),
    refreshes,
    success: t("successDeleted"),
    confirm: {
      title: t("deleteTitle"),
      message: t("deleteConfirmation"),
      confirmLabel: common("delete"),
      tone: "danger",
    },
  });

  // The spinner covers background refetches as well as both writes, while the loading placeholder
  // belongs to the list itself. In the dialog, the draft place names the link being edited and
  // stays undefined for a new one. The currently listed link is read through draftOf too, so it
  // has the same fields as the initial values.
  return (
    <Card
      title={t("title")}
      addition={(links.isFetching || save.isPending || remove.isPending) && <Spinner />}
      rightAction={
        <Button
          variant="tertiary"
          size="sm"
          aria-label={t("addTitle")}
          startIcon={<Icon name="plus" />}
          onClick={() => setDraft({ name: "", url: "" })}
        >
          {t("addSocial")}
        </Button>
      }
    >
      <LoadState
        of={links}
        loading={<LoadingPanel rows={1} />}
        empty={<p className="tw:text-ink-soft">{t("noSocialMedia")}</p>}
      >
        {(rows) => (
          <ul className="tw:flex tw:flex-col tw:gap-2">
            {rows.map((link) => (
              <li key={link.id} className="tw:flex tw:items-center tw:gap-2">
                <div className="tw:min-w-0 tw:grow tw:*:block tw:*:truncate">
                  <span className="tw:font-medium">{link.socialMedia}</span>
                  <Address url={link.url} />
                </div>
                <RowMenu
                  name={link.socialMedia}
                  actions={[
                    { label: common("edit"), onClick: () => setDraft(draftOf(link)) },
                    { label: common("delete"), variant: "danger", onClick: () => remove.start(link) },
                  ]}
                />
              </li>
            ))}
          </ul>
        )}
      </LoadState>
      {draft && (
        <FormDialog
          size="sm"
          title={t(draft.customerPropertyId ? "editTitle" : "addTitle")}
          submitLabel={t(draft.customerPropertyId ? "saveLink" : "addLink")}
          draftName={`customer-link-${of.customerId}`}
          draftPlace={draft.customerPropertyId && `customer-link/${draft.customerPropertyId}`}
          initialValues={draft}
          now={asListed(socialMediaQuery(of), { id: draft.customerPropertyId }, draftOf)}
          onSubmit={save}
          onClose={() => setDraft(undefined)}
        >
          <TextField name="name" label={t("nameLabel")} placeholder={t("namePlaceholder")} required isFirst />
          <TextField name="url" label={t("urlLabel")} placeholder={t("urlPlaceholder")} inputMode="url" required />
        </FormDialog>
      )}
      {remove.dialog}
    </Card>
  );
}

/** Anything may have been typed; only a web address becomes a link. */
function Address({ url }: { url: string }) {
  // Text that yields no address is still shown, as plain text, so a mistyped entry can be seen and
  // edited. For a link, the target is the address that was read, while the visible text stays as
  // it was typed. The rel value keeps the opened page from getting a handle on this window or a
  // referrer.
  const href = readWebAddress(url);
  if (!href) return <span className="tw:text-sm tw:text-ink-soft">{url}</span>;
  return (
    <a href={href} target="_blank" rel="noopener noreferrer" className="tw:link tw:text-sm">
      {url}
    </a>
  );
}
