/*
 * Lists the brand's offer templates in a card and lets editors add, use, change or remove them.
 * The list comes from a query, while a small state decides whether the template dialog is open and
 * for what. Removal goes through useVenueWrite, whose confirmation dialog is rendered at the end
 * of the card; using a template is left to the parent through onUse.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { OfferTemplate } from "../work/records";
import { useVenueWork, useVenueWrite } from "../work/venue-work";
import { removeTemplate, templatesQuery } from "./offers";
import { TemplateDialog } from "./TemplateDialog";

/** The deals that the brand makes again and again. */
export function OfferTemplatesPanel({ onUse }: { onUse: (template: OfferTemplate) => void }) {
  const { t } = useTranslation("venueOps");
  // Without canEdit the list is for reading: the buttons to add, use, edit and remove are all left
  // out.
  const { brandId, canEdit } = useVenueWork();
  const templates = useQuery(templatesQuery(brandId));
  // Has three states: undefined means closed, an empty object opens the dialog for a new template,
  // and an object with a template opens it for that one.
  const [edited, setEdited] = useState<{ template?: OfferTemplate }>();
  // A row calls remove.start, and the question is shown by remove.dialog, so that has to stay in
  // the markup.
  const remove = useVenueWrite({
    write: (template: OfferTemplate, attempt) => removeTemplate(brandId, template, attempt),
    success: t("templates.removed"),
    // Gets the same template that start was given, so the title can name it.
    confirm: ({ name }) => ({
      title: t("templates.removeTitle", { name }),
      message: t("templates.removeBody"),
      confirmLabel: t("shared.remove"),
      tone: "danger",
    }),
  });
  // The dialog's template passes through currentOf together with the loaded list, instead of going
  // straight from the click to the dialog.
  return (
    <Card
      title={t("templates.title")}
      data-walkthrough="venue-ops-templates"
      rightAction={
        canEdit && (
          <Button variant="tertiary" size="sm" startIcon={<Icon name="plus" />} onClick={() => setEdited({})}>
            {t("templates.add")}
          </Button>
        )
      }
    >
      <LoadState
        of={templates}
        failedTitle={t("errors.load")}
        empty={<EmptyState title={t("templates.empty.title")} description={t("templates.empty.body")} />}
      >
        {(all) => (
          <RecordList>
            {all.map((template) => (
              <RecordRow
                key={template.id}
                title={template.name}
                notes={[template.isStarter && t("templates.starter"), template.dealType]}
              >
                {canEdit && (
                  <>
                    <Button size="sm" variant="tertiary" onClick={() => onUse(template)}>
                      {t("templates.use")}
                    </Button>
                    <Button size="sm" variant="ghost" onClick={() => setEdited({ template })}>
                      {t("shared.edit")}
                    </Button>
                    <Button size="sm" variant="ghost" data-confirms onClick={() => remove.start(template)}>
                      {t("shared.remove")}
                    </Button>
                  </>
                )}
              </RecordRow>
            ))}
          </RecordList>
        )}
      </LoadState>
      {edited && (
        <TemplateDialog template={currentOf(templates.data, edited.template)} onClose={() => setEdited(undefined)} />
      )}
      {remove.dialog}
    </Card>
  );
}
