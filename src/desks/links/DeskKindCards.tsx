/*
 * Draws one card for each entry of DESKS, in the order of that list. Icon and abilities come from
 * the entry, while title and description are looked up in the labels by its kind. Two flags decide
 * independently whether a desk can be opened here or shared, so a card may have both buttons, one
 * or none. The cards hold no state: a click passes the kind to the parent, which does the rest.
 */
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { desksWalkthrough } from "@/kit/walkthrough/definitions/site";
import { labelled } from "@/kit/values/labelled";
import { useDesksLabels } from "../useDesksLabels";
import { DESKS } from "../desk-kinds";

interface DeskKindCardsProps {
  /**
   * Both callbacks receive the kind as DESKS has it, never the translated title.
   */
  onOpen: (kind: string) => void;
  onShare: (kind: string) => void;
}

/** Each desk of the event, to be opened here or worked by a link. */
export function DeskKindCards({ onOpen, onShare }: DeskKindCardsProps) {
  // A new entry in DESKS needs a title and a body among these labels, since both keys are built
  // from its kind. The title also goes into each button's accessible name, because the visible
  // words are the same on every card.
  const { t } = useDesksLabels();
  return (
    <ul
      aria-label={t("openDesk.listLabel")}
      data-walkthrough={desksWalkthrough.anchors.desks}
      className="tw:grid tw:gap-3 tw:sm:grid-cols-2 tw:xl:grid-cols-3"
    >
      {DESKS.map(({ kind, iconName, opensHere, isShared }) => (
        <SurfaceCard as="li" key={kind} className="tw:flex tw:flex-col tw:gap-4">
          <div className="tw:flex tw:grow tw:gap-3">
            <span className="tw:grid tw:size-10 tw:shrink-0 tw:place-items-center tw:rounded-control tw:bg-sunken tw:text-ink-soft">
              <Icon name={iconName} size={20} />
            </span>
            <div className="tw:min-w-0">
              <h2 className="tw:text-base tw:font-semibold">{t(`desks.${kind}.title`)}</h2>
              <p className="tw:text-sm tw:text-ink-soft">{t(`desks.${kind}.body`)}</p>
            </div>
          </div>
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            {opensHere && (
              <Button
                size="sm"
                variant="tertiary"
                aria-label={labelled(t("openDesk.open"), t(`desks.${kind}.title`))}
                onClick={() => onOpen(kind)}
              >
                {t("openDesk.open")}
              </Button>
            )}
            {isShared && (
              <Button
                size="sm"
                variant="ghost"
                startIcon={<Icon name="link" size={16} />}
                aria-label={labelled(t("openDesk.shareLink"), t(`desks.${kind}.title`))}
                onClick={() => onShare(kind)}
              >
                {t("openDesk.shareLink")}
              </Button>
            )}
          </div>
        </SurfaceCard>
      ))}
    </ul>
  );
}
