/** Addresses outside this product. Set these to the real ones; as they stand, they lead to the simulator. */
export const PHONE_SETTINGS = {
  /** Where users support the development. */
  supportPage: '/simulator/',
};
