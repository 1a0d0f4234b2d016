#pragma once
#include "gen/tables/para_client_client.h"

/// Rows of para_client_client: the numbers that client and server both go by. A row that is missing is 0, or an empty
/// list.
namespace utils {

inline int getParaValue(int row) {
  auto* found = tables::para_client_client.find(row);
  return found ? found->Value : 0;
}
inline const std::vector<int>& getParaList(int row) {
  static const std::vector<int> none;
  auto* found = tables::para_client_client.find(row);
  return found ? found->Vector : none;
}

}  // namespace utils
