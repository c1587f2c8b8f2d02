add_test(NAME skeleton-cases COMMAND skeleton-cases ${tests}/cases)
