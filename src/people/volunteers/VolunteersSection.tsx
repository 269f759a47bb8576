import { PlainSection } from "@/workspace/PlainSection";
import { volunteers } from "../volunteers";

export const VolunteersSection = () => <PlainSection section="volunteers" of={volunteers} />;
