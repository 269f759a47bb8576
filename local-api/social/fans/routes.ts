import type { AddRoutes } from "../../api.ts";
import { addFanStory } from "./story.ts";

export const fansRoutes: AddRoutes[] = [addFanStory];
