/*
 * Takes the support addresses from the app's config and builds the refunds address on its
 * `API_CONSUMER`.
 */
import { appConfig } from "./config";

export const { SUPPORT_EMAIL, CLIENT_SUPPORT_EMAIL } = appConfig;

export const REFUNDS_URL = `${appConfig.API_CONSUMER}/refunds`;
