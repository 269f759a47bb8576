/*
 * Shows the brand's artwork with its title, its state and a button to paint. Status and elements
 * decide what fills the frame: the picture, the conjuring layer, or both while a new artwork is
 * composed over the old one. The completion time marks a new picture: it mounts the drawing afresh
 * and starts a new grace period for the frame rate guard.
 */
import { Paintbrush } from "lucide-react";
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import type { Write } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { prefersStill } from "@/kit/display/animate-number";
import { Card } from "@/kit/layout/Card";
import { ArtworkDrawing, REVEAL_MS } from "./ArtworkDrawing";
import type { OnboardingStudio } from "./studio";
import { StudioConjuringLayer } from "./StudioConjuringLayer";
import { useFrameRateGuard } from "./useFrameRateGuard";

/** Drawing a new artwork is heavy for a moment on any machine. */
const graceEndFor = (_drawing: unknown): number => performance.now() + REVEAL_MS;

export function StudioArtworkCard({ studio, repaint }: { studio: OnboardingStudio; repaint: Write<void, void> }) {
  const { t } = useTranslation("agent");
  const { artwork, canPaint, dailyLimitReached } = studio;
  const isComposing = artwork?.status === "composing";
  // An artwork can exist without elements, for instance while the first is being composed; it then
  // counts as no picture.
  const picture = artwork?.elements.length ? artwork : undefined;
  const completedAt = picture?.completedAt;
  // Worked out once for each completion time. Without the memo every redraw would move the end of
  // the grace period further on.
  const graceEnd = useMemo(() => graceEndFor(completedAt), [completedAt]);
  const isAnimated = useFrameRateGuard(!prefersStill(), graceEnd);
  // The first that holds is shown, so composing comes before an earlier failure, and both before
  // the daily limit. If none holds, the description takes this place.
  const news =
    (isComposing && t("onboarding.composing")) ||
    (artwork?.status === "failed" && t("onboarding.artworkFailed")) ||
    (dailyLimitReached && t("onboarding.dailyLimit")) ||
    (!picture && t("onboarding.artworkWaiting"));
  // The motion attribute is left out when off, since a selector for its presence would also match
  // "false". The drawing's key replays the reveal for each completed artwork.
  return (
    <Card
      data-walkthrough="onboarding-artwork"
      title={t("onboarding.artworkTitle")}
      rightAction={
        <Button
          variant="tertiary"
          size="sm"
          startIcon={<Paintbrush aria-hidden size={14} />}
          disabled={!canPaint || dailyLimitReached || isComposing}
          isLoading={repaint.isPending}
          onClick={() => repaint.start()}
        >
          {t(artwork ? "onboarding.repaint" : "onboarding.paint")}
        </Button>
      }
    >
      <div
        data-studio-motion={isAnimated || undefined}
        className="tw:relative tw:isolate tw:aspect-3/2 tw:overflow-hidden tw:rounded-card tw:bg-ink"
      >
        {picture && (
          <ArtworkDrawing
            key={completedAt}
            elements={picture.elements}
            label={picture.title || t("onboarding.artworkTitle")}
          />
        )}
        {(!picture || isComposing) && (
          <StudioConjuringLayer placement={picture ? "over" : "canvas"} isAwake={isComposing} />
        )}
      </div>
      <div className="tw:mt-3 tw:min-h-10">
        {picture && <p className="tw:font-medium">{picture.title}</p>}
        <output className="tw:block tw:text-sm tw:text-ink-soft">{news || picture?.description}</output>
      </div>
    </Card>
  );
}
