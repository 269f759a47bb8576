/*
 * Puts the routes of a fan's story before the others.
 */
import type { AddRoutes } from "../../api.ts";
import { addFans } from "./fans.ts";
import { addFanStory } from "./story.ts";

export const fansRoutes: AddRoutes[] = [addFanStory, addFans];
