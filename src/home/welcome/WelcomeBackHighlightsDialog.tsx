/*
 * Shows a brand's highlights in a modal, with the document coming from a query that is given the
 * dialog's open state. While it loads there is a panel, and afterwards either the highlights or a
 * sentence that they are unavailable. The assistant button of the modal and the closing button of
 * the highlights both go through one function, which closes the dialog before it acts.
 */
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import {
  hasHighlights,
  useWelcomeBackHighlights,
  type HighlightsCallToAction,
  type HighlightsDocument,
} from "./welcome-back";

/**
 * Translates the icon names used in the document to those of the kit. The undefined in the type
 * makes the reader provide for unknown names: "calendar" becomes "calendar-2", while a name that
 * isn't listed is drawn as "sparkle".
 */
const icons: Record<string, IconName | undefined> = {
  calendar: "calendar-2",
  ticket: "ticket",
  security: "security",
  devices: "devices",
  money: "payments",
  chart: "statistics",
  people: "people",
};
/**
 * Checked with satisfies rather than annotated, so the three keys stay known to the compiler. A
 * category added to the document's type needs a variant here too.
 */
const badges = { feature: "orin", improvement: "success", fix: "silver" } satisfies Record<string, BadgeVariant>;

interface HighlightsDialogProps {
  brandId: string;
  isOpen: boolean;
  onClose: () => void;
  /** Missing for users without the assistant. */
  onAskOrin?: () => void;
}

export function WelcomeBackHighlightsDialog({ brandId, isOpen, onClose, onAskOrin }: HighlightsDialogProps) {
  const { t } = useTranslation("welcomeBack");
  const navigate = useNavigate();
  const { data, isLoading } = useWelcomeBackHighlights(brandId, isOpen);

  // Closing comes first so that the modal doesn't stay above the assistant or the page for a new
  // event. Without onAskOrin, a call to the assistant does no more than close the dialog.
  function follow(call: HighlightsCallToAction) {
    onClose();
    if (call === "talk_to_orin") onAskOrin?.();
    if (call === "create_event") void navigate("/events/new");
  }

  // Once loading is over, hasHighlights alone decides between the highlights and the unavailable
  // text.
  return (
    <BaseModal
      isOpen={isOpen}
      onClose={onClose}
      size="lg"
      title={t("modalTitle")}
      actions={
        onAskOrin && (
          <Button variant="tertiary" onClick={() => follow("talk_to_orin")}>
            {t("askOrin")}
          </Button>
        )
      }
    >
      {isLoading ? (
        <LoadingPanel title={t("highlightsLoading")} />
      ) : hasHighlights(data?.document) ? (
        <Highlights {...data?.document} onFollow={follow} />
      ) : (
        <p className="tw:text-ink-soft">{t("highlightsUnavailable")}</p>
      )}
    </BaseModal>
  );
}

function Highlights({
  hero,
  highlights,
  closing,
  onFollow,
}: HighlightsDocument & { onFollow: (call: HighlightsCallToAction) => void }) {
  const { t } = useTranslation("welcomeBack");
  // A closing part may come without a call to action; its title and body are then shown with no
  // button beside them.
  const call = closing?.cta;
  // The parts of the document are optional, hence the guarded reads. Titles serve as React keys,
  // so they have to differ within one document. A list without items is hidden and takes no space
  // in the column.
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <div>
        <p className="tw:text-xs tw:font-semibold tw:text-accent">{hero?.eyebrow}</p>
        <p className="tw:text-xl tw:font-semibold tw:tracking-tight">{hero?.title}</p>
        <p className="tw:text-ink-soft">{hero?.subtitle}</p>
      </div>
      <ul className="tw:grid tw:gap-2.5 tw:empty:hidden tw:sm:grid-cols-2">
        {highlights?.map(({ icon, category, title, body }) => (
          <li key={title} className="tw:rounded-card tw:border tw:border-line tw:p-3.5">
            <div className="tw:mb-2 tw:flex tw:items-center tw:justify-between">
              <Icon name={icons[icon] ?? "sparkle"} size={20} className="tw:text-accent" />
              <Badge size="small" variant={badges[category]} text={t(`highlightsCategory.${category}`)} />
            </div>
            <h3 className="tw:font-semibold">{title}</h3>
            <p className="tw:text-sm tw:text-ink-soft">{body}</p>
          </li>
        ))}
      </ul>
      {closing && (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3 tw:rounded-card tw:bg-accent-soft tw:p-4">
          <div className="tw:grow tw:basis-56">
            <p className="tw:font-semibold">{closing.title}</p>
            <p className="tw:text-sm tw:text-ink-soft">{closing.body}</p>
          </div>
          {call && <Button onClick={() => onFollow(call)}>{t(`highlightsCta.${call}`)}</Button>}
        </div>
      )}
    </div>
  );
}
