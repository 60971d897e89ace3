/** The ids of the modals that the action "[Navigation] Go To Page" doesn't close. */
export const MODAL_IDS = {
  TosDialog: 'tos-dialog',
  PopupAlertModal: 'popup-alerts-modal',
  FiltersDialog: 'filters-dialog',
} as const;
