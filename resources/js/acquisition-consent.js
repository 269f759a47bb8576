// Runs before the dashboard's own code: a browser that asks not to be tracked is taken at its word.
(function () {
  if (!navigator.globalPrivacyControl) return;
  window.dataLayer = window.dataLayer || [];
  function gtag() {
    window.dataLayer.push(arguments);
  }
  gtag("consent", "update", { ad_storage: "denied", ad_user_data: "denied", ad_personalization: "denied" });
})();
