/*
 * Shows an event template as a card whose button hands the template's id to the caller. The tinted
 * icon is a component of its own, so the summary can show the same one. A brand suggestion, when
 * given, changes the card in several places at once: the border, a badge, the text laid over the
 * highlights and the description that the button points to. The card keeps no state; what is
 * highlighted or suggested comes in through its props.
 */
import { useId } from "react";
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { titled } from "@/kit/values/sentences";
import { EVENT_TEMPLATES } from "../templates/catalogue";
import type { EventTemplate } from "../templates/template";
import type { BrandSuggestion } from "../templates/template-service";
import { templateTagline, templateTitle } from "../templates/template-texts";

const TINTS = [
  "tw:bg-chart-1/10 tw:text-chart-1",
  "tw:bg-chart-5/10 tw:text-chart-5",
  "tw:bg-chart-3/10 tw:text-chart-3",
  "tw:bg-chart-2/10 tw:text-chart-2",
  "tw:bg-chart-4/10 tw:text-chart-4",
];

export function TemplateIcon({ template }: { template: EventTemplate }) {
  // The tint follows the template's place in the catalogue and starts over after the fifth: index
  // 6 gives 6 % 5 = 1, the second tint. A template that is not that very object in the catalogue
  // gives -1 % 5 = -1, which finds nothing, so it gets the neutral colours.
  const tint = TINTS[EVENT_TEMPLATES.indexOf(template) % TINTS.length] ?? "tw:bg-sunken tw:text-ink-soft";
  return (
    <span className={cn("tw:grid tw:size-10 tw:shrink-0 tw:place-items-center tw:rounded-card", tint)}>
      <Icon name={template.icon} size={20} />
    </span>
  );
}

interface Props {
  template: EventTemplate;
  isHighlighted?: boolean;
  suggestion?: BrandSuggestion;
  onSelect: (templateId: string) => void;
}

export function TemplateCard({ template, isHighlighted = false, suggestion, onSelect }: Props) {
  const { t } = useTranslation("events");
  // Unique to each card, so that the button is described by its own card's text.
  const descriptionId = useId();
  const title = templateTitle(template, t);
  const badge = t("wizard.templateGallery.brandSuggestion.label");
  // Stays undefined without a suggestion, and the markup below tests it for that. The highlights
  // are made invisible rather than left out, so they still hold the height that the grounds are
  // laid over. A template without highlights has no such place, and then the grounds are found
  // only in the hidden description.
  const grounds =
    suggestion &&
    t("wizard.templateGallery.brandSuggestion.grounds", {
      count: Number(suggestion.eventCount),
      name: suggestion.latestEventName,
    });

  return (
    <div
      className={cn(
        "tw:relative tw:flex tw:min-w-0 tw:flex-col tw:rounded-card tw:border tw:p-4 tw:max-sm:pl-17 tw:text-left tw:transition tw:ease-calm tw:hover:shadow-floating",
        isHighlighted || suggestion ? "tw:border-accent tw:bg-accent-soft/50" : "tw:border-line tw:bg-surface",
      )}
    >
      <span className="tw:flex tw:w-full tw:items-start tw:justify-between tw:gap-2">
        <span className="tw:left-4 tw:max-sm:absolute">
          <TemplateIcon template={template} />
        </span>
        {suggestion && <Badge variant="orin" iconName="intelligence" size="small" text={badge} wrapText />}
      </span>
      <button
        type="button"
        aria-label={t("wizard.templateGallery.useTemplateAria", { name: title })}
        aria-describedby={grounds && descriptionId}
        onClick={() => onSelect(template.id)}
        className="tw:stretched tw:text-left tw:text-lg tw:font-semibold tw:wrap-anywhere tw:after:z-1 tw:sm:mt-3"
      >
        {title}
      </button>
      <span className="tw:text-ink-soft">{templateTagline(template, t)}</span>
      {template.contributedBy && (
        <span className="tw:mt-auto tw:pt-3 tw:text-sm tw:text-ink-faint">
          {t("wizard.templateGallery.community.sharedBy", { brand: template.contributedBy })}
        </span>
      )}
      {template.highlightKeys.length > 0 && (
        <span className="tw:relative tw:mt-3 tw:w-full tw:text-sm tw:text-ink-soft">
          <span data-testid="template-highlights" className={cn("tw:grid tw:gap-1", grounds && "tw:invisible")}>
            {template.highlightKeys.map((key) => (
              <span key={key} className="tw:flex tw:gap-1.5">
                <Icon name="check" size={14} className="tw:mt-0.5 tw:text-positive" />
                {t(key)}
              </span>
            ))}
          </span>
          {grounds && (
            <span title={grounds} className="tw:absolute tw:inset-x-0 tw:top-0 tw:line-clamp-3 tw:text-accent-strong">
              {grounds}
            </span>
          )}
        </span>
      )}
      {grounds && (
        <span id={descriptionId} hidden>
          {titled(badge, grounds)}
        </span>
      )}
    </div>
  );
}
