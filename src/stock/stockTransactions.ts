/**
 * Quantities are never stored. Every change of stock is a transaction in one ledger, and what the household has is
 * what a replay of the ledger makes of them. This is the door to the records and their stored form.
 */
