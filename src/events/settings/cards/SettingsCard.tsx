import { Card, type CardProps } from "@/kit/layout/Card";

/** A card whose fields stand under one another. */
export const SettingsCard = (props: CardProps) => <Card contentClassName="tw:flex tw:flex-col tw:gap-4" {...props} />;
