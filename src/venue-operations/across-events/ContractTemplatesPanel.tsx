/*
 * Lists a brand's contract templates and, for those who may edit, offers changing, removing and
 * adding one from a starter. The query supplies the rows, while the actions from
 * useContractTemplateActions do the writing. Edit keeps the clicked template in state, which shows
 * the editor until it is closed; Remove goes through remove.start, whose dialog is rendered at the
 * end of the card.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { currentOf } from "@/kernel/lists/current-of";
import { ActionsMenu } from "@/kit/actions/ActionsMenu";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { useVenueWork } from "../work/venue-work";
import { contractTemplatesQuery, type ContractTemplate } from "./contracts";
import { ContractTemplateEditor } from "./ContractTemplateEditor";
import { useContractTemplateActions } from "./useContractTemplateActions";

/**
 * Each kind serves as the menu item's key, as the end of its text key and as the argument of
 * addStarter, so a new one needs a text under kinds as well.
 */
const STARTERS = ["performer", "speaker", "trader", "supplier"] as const;

export function ContractTemplatesPanel() {
  const { t } = useTranslation("eventContracts");
  // Without canEdit the rows have no buttons and the starter menu is left out, so the list can
  // just be read.
  const { brandId, canEdit } = useVenueWork();
  const templates = useQuery(contractTemplatesQuery(brandId));
  const { addStarter, remove } = useContractTemplateActions(brandId);
  // Holds the template as it was when clicked; currentOf is given the loaded list as well, so that
  // the editor isn't tied to that older copy.
  const [edited, setEdited] = useState<ContractTemplate>();
  return (
    <Card title={t("hub.templatesTitle")} subtitle={t("hub.templatesBody")}>
      <LoadState
        of={templates}
        failedTitle={t("errors.load")}
        empty={<EmptyState title={t("hub.templatesEmptyTitle")} description={t("hub.templatesEmptyBody")} />}
      >
        {(all) => (
          <RecordList>
            {all.map((template) => (
              <RecordRow
                key={template.id}
                title={template.name}
                notes={t("hub.clauseCount", { count: template.clauses.length })}
              >
                {canEdit && (
                  <>
                    <Button size="sm" variant="tertiary" onClick={() => setEdited(template)}>
                      {t("hub.edit")}
                    </Button>
                    <Button size="sm" variant="ghost" data-confirms onClick={() => remove.start(template)}>
                      {t("hub.remove")}
                    </Button>
                  </>
                )}
              </RecordRow>
            ))}
          </RecordList>
        )}
      </LoadState>
      {canEdit && (
        <div className="tw:mt-3 tw:flex tw:flex-wrap tw:items-center tw:gap-3">
          <ActionsMenu
            items={STARTERS.map((kind) => ({
              key: kind,
              label: t(`kinds.${kind}`),
              // While this action is pending, the button that opens the menu shows as loading.
              onClick: () => addStarter.start(kind),
            }))}
            trigger={
              <Button
                variant="tertiary"
                isLoading={addStarter.isPending}
                endIcon={<Icon name="caret-down" size={14} />}
              >
                {t("hub.addStarter")}
              </Button>
            }
          />
          <span className="tw:text-sm tw:text-ink-soft">{t("hub.starterNote")}</span>
        </div>
      )}
      {edited && (
        <ContractTemplateEditor template={currentOf(templates.data, edited)} onClose={() => setEdited(undefined)} />
      )}
      {remove.dialog}
    </Card>
  );
}
