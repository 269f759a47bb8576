/*
 * Shows how many sections an act doesn't need, with a button for each that passes that section to
 * `onRestore`. It holds no state and does no filtering, so the caller decides what is listed and
 * whether the buttons can be pressed.
 */
import { Button } from "@/kit/actions/Button";
import type { AdvanceSection } from "../advancing";
import { useAdvancePlanLabels } from "../useAdvancePlanLabels";

interface SkippedSectionsBarProps {
  sections: AdvanceSection[];
  participantKind: string;
  disabled: boolean;
  onRestore: (section: AdvanceSection) => void;
}

/** The sections that an act doesn't need, and the way back for each. */
export function SkippedSectionsBar({ sections, participantKind, disabled, onRestore }: SkippedSectionsBarProps) {
  const { t, sectionLabel } = useAdvancePlanLabels();
  if (!sections.length) return null;
  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
      <span className="tw:text-ink-soft">{t("plan.notNeeded", { count: sections.length })}</span>
      {sections.map((section) => {
        // One object fills both the visible text and the aria-label, so the two name the same
        // section.
        const name = { section: sectionLabel(section, participantKind) };
        return (
          <Button
            key={section.id}
            size="xs"
            variant="tertiary"
            aria-label={t("plan.addBackNamed", name)}
            disabled={disabled}
            onClick={() => onRestore(section)}
          >
            {t("plan.addBack", name)}
          </Button>
        );
      })}
    </div>
  );
}
