import type { ReactNode } from "react";
import { TextAreaField } from "@/kit/form/fields";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { Callout } from "@/kit/status/Callout";

/** Style rules of the organiser's own, which go over a widget's. */
export const CustomCssCard = ({ title, warning }: { title: string; warning: ReactNode }) => (
  <CollapsibleCard title={title} closed contentClassName="tw:flex tw:flex-col tw:gap-4">
    <Callout iconName="warning">{warning}</Callout>
    <TextAreaField name="customCss" aria-label={title} rows={8} spellCheck={false} className="tw:font-mono" />
  </CollapsibleCard>
);
