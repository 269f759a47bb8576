/*
 * Lays out the title, the caller's actions, a tour's replay button and the close control in one
 * row. The tour is looked up in the element around the header, so it is known only once the header
 * is in the document.
 */
import { X } from "lucide-react";
import { Suspense, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { cn } from "../cn";
import { SectionTitle } from "../layout/SectionTitle";
import { lazyPart } from "../lazy-part";
import { useWalkthroughWithin } from "../walkthrough/offered-walkthroughs";

// The pages that a link opens have no tours.
const ReplayButton = lazyPart(
  async () => (await import("../walkthrough/WalkthroughReplayButton")).WalkthroughReplayButton,
);

interface DialogHeaderProps {
  /**
   * Put on the title, so that the surrounding dialog or panel can name itself with
   * aria-labelledby.
   */
  titleId: string;
  title: ReactNode;
  actions?: ReactNode;
  closeLabel?: string;
  onClose: () => void;
  className?: string;
}

/** The title line of a modal or a drawer, with its tour, where it has one, and its close control. */
export function DialogHeader({ titleId, title, actions, closeLabel, onClose, className }: DialogHeaderProps) {
  const { t } = useTranslation();
  // State rather than a ref: setting it renders again, and only then is there a parent to look in.
  // On the first render it is null.
  const [header, setHeader] = useState<Element | null>(null);
  const tour = useWalkthroughWithin(header?.parentElement);
  return (
    <header ref={setHeader} className={cn("tw:flex tw:items-start tw:gap-2 tw:px-5", className)}>
      <SectionTitle id={titleId} title={title} className="tw:grow" />
      {actions}
      <Suspense>{tour && <ReplayButton config={tour} className="tw:-my-1.5" />}</Suspense>
      <Button
        variant="transparent"
        size="icon-compact"
        aria-label={closeLabel ?? t("close")}
        onClick={onClose}
        startIcon={<X size={18} />}
        className="tw:-my-0.5 tw:-mr-1.5 tw:shrink-0"
      />
    </header>
  );
}
