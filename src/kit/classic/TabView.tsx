/*
 * Reads the panes from the children as data: their titles become the tabs or steps, and the body
 * is picked by position. The tab view can hold the choice itself or follow `selectedIndex`; the
 * step view just follows it. Panes outside the picked page aren't mounted, so they lose their
 * state when the user moves on.
 */
import { Children, isValidElement, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { TabsGroup } from "../tabs/TabsGroup";
import { WizardStepper } from "../tabs/WizardStepper";

interface PaneProps {
  title: ReactNode;
  children?: ReactNode;
}

/** One page of a `TabView` or a `StepView`. */
export const Pane = ({ children }: PaneProps) => children;

/**
 * Text and empty children are dropped, and positions refer to what remains: leaving out a
 * conditional pane moves the later ones down by one.
 */
const panesOf = (children: ReactNode) => Children.toArray(children).filter(isValidElement<PaneProps>);

interface TabViewProps {
  /** Adds a first tab that shows every pane. */
  all?: boolean;
  miniTabs?: boolean;
  hideTabBody?: boolean;
  /** Counts the tab for everything too. Without it the view keeps the choice itself. */
  selectedIndex?: number;
  onSelectTab?: (index: number) => void;
  children?: ReactNode;
}

export function TabView({
  all = false,
  miniTabs = false,
  hideTabBody = false,
  selectedIndex,
  onSelectTab,
  children,
}: TabViewProps) {
  const { t } = useTranslation();
  const [chosen, setChosen] = useState(0);
  const panes = panesOf(children);
  // With `all` on, index 0 shows every pane and the second pane has index 2. The body is an array
  // in both cases, so the keys from `toArray` let a pane that stays visible keep its state.
  const pages = [
    ...(all ? [{ label: t("all"), body: panes }] : []),
    ...panes.map((pane) => ({ label: pane.props.title, body: [pane] })),
  ];
  const index = selectedIndex ?? chosen;
  return (
    <div className={miniTabs ? "tw:space-y-2" : "tw:space-y-4"}>
      <TabsGroup
        variant="sections"
        tabs={pages.map(({ label }, value) => ({ label, value, className: miniTabs ? "tw:text-sm" : undefined }))}
        selectedValue={index}
        onChange={(next) => {
          setChosen(next);
          onSelectTab?.(next);
        }}
      />
      {!hideTabBody && <div role="tabpanel">{pages[index]?.body}</div>}
    </div>
  );
}

interface StepViewProps {
  /**
   * Counts from 0; a value past the last pane leaves the body empty.
   */
  selectedIndex: number;
  /** A step that is done was pressed. */
  onSelectStep?: (index: number) => void;
  ariaLabel: string;
  children?: ReactNode;
}

export function StepView({ selectedIndex, onSelectStep, ariaLabel, children }: StepViewProps) {
  const panes = panesOf(children);
  return (
    <div className="tw:space-y-4">
      <WizardStepper
        isCompactOnPhones
        ariaLabel={ariaLabel}
        steps={panes.map((pane, index) => ({ id: String(index), label: pane.props.title }))}
        activeIndex={selectedIndex}
        onStepSelect={onSelectStep}
      />
      <div>{panes[selectedIndex]}</div>
    </div>
  );
}
