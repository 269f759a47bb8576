import type { ReactNode } from "react";
import { onReveal } from "../browser/reveal";
import { TabsGroup } from "./TabsGroup";

interface FormTabsProps<Value extends string> {
  label: string;
  tabs: { value: Value; label: string; content: ReactNode }[];
  active: Value;
  onChange: (tab: Value) => void;
  walkthroughId?: string;
}

/** The tabs of one form. All of them are drawn, so that a refused field can bring its own to the front. */
export function FormTabs<Value extends string>({ label, tabs, active, onChange, walkthroughId }: FormTabsProps<Value>) {
  return (
    <>
      <TabsGroup
        variant="sections"
        aria-label={label}
        data-walkthrough={walkthroughId}
        tabs={tabs}
        selectedValue={active}
        onChange={(tab) => onChange(tab)}
      />
      {tabs.map((tab) => (
        <div
          key={tab.value}
          ref={onReveal(() => onChange(tab.value))}
          role="tabpanel"
          aria-label={tab.label}
          hidden={tab.value !== active}
          className="tw:flex tw:flex-col tw:gap-4"
        >
          {tab.content}
        </div>
      ))}
    </>
  );
}
