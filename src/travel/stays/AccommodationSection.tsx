import { PlainSection } from "@/workspace/PlainSection";
import { accommodations } from "../accommodations";

export const AccommodationSection = () => <PlainSection section="accommodation" of={accommodations} />;
