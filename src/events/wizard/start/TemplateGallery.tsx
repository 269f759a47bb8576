/*
 * Lays out the ways to start an event: the built-in templates, the community's templates if there
 * are any, and starting from scratch. Both grids draw their cards through one helper, so
 * highlighting and suggestion work alike in them. Picking a card reports the template's id, and
 * the two scratch buttons share one callback.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { EVENT_TEMPLATES } from "../templates/catalogue";
import type { EventTemplate } from "../templates/template";
import type { BrandSuggestion } from "../templates/template-service";
import { TemplateCard } from "./TemplateCard";

interface Props {
  communityTemplates?: readonly EventTemplate[];
  suggestion?: BrandSuggestion;
  highlightedIds?: readonly string[];
  /**
   * Sets aria-busy on the built-in grid and nothing else; the cards still take clicks meanwhile.
   */
  busy?: boolean;
  /**
   * Receives ids from both grids, so whoever handles it must look among the community templates as
   * well as the catalogue.
   */
  onSelectTemplate: (templateId: string) => void;
  onStartFromScratch: () => void;
}

const grid = "tw:mt-3 tw:grid tw:gap-3 tw:sm:grid-cols-2 tw:lg:grid-cols-3";
const heading = "tw:text-lg tw:font-semibold";

export function TemplateGallery({
  communityTemplates = [],
  suggestion,
  highlightedIds = [],
  busy = false,
  onSelectTemplate,
  onStartFromScratch,
}: Props) {
  const { t } = useTranslation("events");
  // The suggestion goes only to the card whose template id matches it, since any card that
  // receives one shows the badge and the accent. Without a suggestion the comparison is with
  // undefined, and no card gets it.
  const card = (template: EventTemplate) => (
    <TemplateCard
      key={template.id}
      template={template}
      isHighlighted={highlightedIds.includes(template.id)}
      suggestion={template.id === suggestion?.template.id ? suggestion : undefined}
      onSelect={onSelectTemplate}
    />
  );

  return (
    <>
      <section>
        <div className="tw:flex tw:items-center tw:justify-between tw:gap-3">
          <h2 className={heading}>{t("wizard.templateGallery.title")}</h2>
          <Button variant="ghost" size="sm" className="tw:text-accent" onClick={onStartFromScratch}>
            {t("wizard.templateGallery.skip")}
          </Button>
        </div>
        <div data-walkthrough="wizard-template-grid" aria-busy={busy} className={grid}>
          {EVENT_TEMPLATES.map(card)}
        </div>
      </section>
      {communityTemplates.length > 0 && (
        <section>
          <h2 className={heading}>{t("wizard.templateGallery.community.title")}</h2>
          <p className="tw:text-ink-soft">{t("wizard.templateGallery.community.subtitle")}</p>
          <div className={grid}>{communityTemplates.map(card)}</div>
        </section>
      )}
      <div
        data-walkthrough="wizard-template-scratch"
        className="tw:flex tw:flex-wrap tw:items-center tw:justify-center tw:gap-3 tw:rounded-card tw:border tw:border-dashed tw:border-line-strong tw:p-5 tw:text-ink-soft"
      >
        {t("wizard.templateGallery.scratchPrompt")}
        <Button variant="tertiary" size="sm" onClick={onStartFromScratch}>
          {t("wizard.templateGallery.startFromScratch")}
        </Button>
      </div>
    </>
  );
}
