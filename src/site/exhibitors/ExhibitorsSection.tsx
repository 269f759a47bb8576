import { PlainSection } from "@/workspace/PlainSection";
import { exhibitors } from "../exhibitors";

export const ExhibitorsSection = () => <PlainSection section="exhibitors" of={exhibitors} />;
