import type { ProfileRequirements } from "../profile";

export interface StepProps {
  brandId: string;
  /** Those of the business's country. */
  requirements: ProfileRequirements;
  /** One set for each country that can be chosen. */
  offered: ProfileRequirements[];
  /** The profile goes to the bank, and isn't only kept. */
  isForBank: boolean;
}
