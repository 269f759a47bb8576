/*
 * Gathers the functions that add the classic template, mailout and Mailchimp routes into one list.
 */
import type { AddRoutes } from "../../api.ts";
import { addMailchimpRoutes } from "./mailchimp.ts";
import { addMailoutRoutes } from "./mailouts.ts";
import { addClassicTemplateRoutes } from "./templates.ts";

export const classicMessagingRoutes: AddRoutes[] = [addClassicTemplateRoutes, addMailoutRoutes, addMailchimpRoutes];
