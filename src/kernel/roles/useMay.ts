import { useFrameNavigation } from "../frame/navigation/navigation";
import { may, type Right } from "./rights";

/** Whether the user holds a right, on the open event, brand or tour where it needs one. */
export const useMay = (right: Right): boolean => may(useFrameNavigation().viewer, right);
